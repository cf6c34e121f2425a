/*
 * Manages the cover of a set, which is either the family's own photo or the cover of a member
 * book. A new photo passes from the picker through preparation and the cropper to a background
 * upload. Choosing a book first removes the own photo on the service, since that photo takes
 * precedence, and then stores the book's id. The page gets a function that opens the menu and an
 * element that must be rendered for the sheets to appear.
 */
import { type ReactNode, useState } from 'react';

import { clearFamilySetCover } from '@/api/book-photos';
import { CoverCropper } from '@/book/cover/cover-cropper';
import { scopeGuard } from '@/lib/scope';
import { useAction } from '@/lib/use-action';
import { setFamilySetCover } from '@/store/family-sets';
import { sync, syncFresh } from '@/sync';
import { type OptionSheetSpec } from '@/ui/option-sheet';
import { useStrings } from '@/ui/use-strings';

import { prepareCoverSource } from '@/book/cover/prepare-source';
import { subscribeCoverUploads, uploadCoverInBackground } from '@/book/cover/upload-cover';
import { useRunning } from '@/book/use-running';
import { coverBookOf, type SetFacts } from './load-set';
import { usePhotoPick } from './use-photo-pick';
import { VolumeSheet } from './volume-sheet';

interface SetCoverOptions {
  facts: SetFacts;
  title: string;
  reload: () => void;
  ask: (question: OptionSheetSpec) => void;
}

interface SetCover {
  /** The family's own photo of the box. */
  ownUrl: string | null;
  isUploading: boolean;
  choose: () => void;
  /** What the page draws over its content. */
  element: ReactNode;
}

type Source = Awaited<ReturnType<typeof prepareCoverSource>>;

/** The set's cover: a photo of the box, or that of one of its books. */
export function useSetCover({ facts, title, reload, ask }: SetCoverOptions): SetCover {
  const { set, members } = facts;
  const t = useStrings();
  // The prepared photo that waits for cropping; null when there is none.
  const [source, setSource] = useState<Source | null>(null);
  const [choosing, setChoosing] = useState(false);
  // The photo that the service has just removed. This phone's data name it until the next sync.
  const [dropped, setDropped] = useState<string | null>(null);
  // Uploads are looked up by the set's id, the same id that is handed to the upload below as
  // bookId.
  const isUploading = useRunning(subscribeCoverUploads, set.id, reload);

  // Compares addresses instead of keeping a flag: after '/box.webp' is dropped, a later photo
  // under another address shows at once.
  const ownUrl = set.cover_url && set.cover_url !== dropped ? set.cover_url : null;
  const coverBookId = coverBookOf(facts)?.id ?? null;

  // Preparing takes time. If the user cancels or starts another pick meanwhile, the result is
  // discarded and can't reopen the cropper.
  const photo = usePhotoPick(async ([uri], isNewest) => {
    const prepared = await prepareCoverSource(uri!);
    if (isNewest()) setSource(prepared);
  });

  // The service comes first: if that call fails, dropped stays unchanged and the photo remains
  // visible.
  const dropOwn = async () => {
    await clearFamilySetCover(set.id);
    setDropped(ownUrl);
  };
  // A failed sync is ignored because the photo is already gone from the service and dropped hides
  // it here until the data catch up.
  const stopUsingOwn = useAction(async () => {
    await dropOwn();
    await syncFresh().catch(() => undefined);
    reload();
  });
  const takeFrom = useAction(async (_, bookId: string) => {
    // Picking the current cover book again changes nothing, unless an own photo covers it; then
    // that photo still has to go.
    if (!ownUrl && bookId === coverBookId) return;
    // The guard keeps the write below from landing in another family if the scope changes during
    // the wait. Leaving the page doesn't stop it.
    if (ownUrl) await scopeGuard()(dropOwn());
    await setFamilySetCover(set.id, bookId);
    void sync();
  });

  const choose = () =>
    ask({
      title: t.menuChangeCover,
      intro: t.familySet.coverIntro,
      options: [
        ...photo.options,
        ...(members.length > 1
          ? [{ label: t.familySet.coverFromBook, onPress: () => setChoosing(true) }]
          : []),
        ...(ownUrl ? [{ label: t.familySet.coverClear, onPress: stopUsingOwn.run }] : []),
      ],
    });

  const element = (
    <>
      <VolumeSheet
        visible={choosing}
        volumes={members}
        heading={t.familySet.coverPickTitle}
        first={ownUrl ? null : coverBookId}
        action={t.familySet.coverPickOk}
        icon="check"
        onClose={() => setChoosing(false)}
        onPick={takeFrom.run}
      />
      <CoverCropper
        visible={photo.busy || source !== null}
        loading={photo.busy}
        uri={source?.uri ?? null}
        width={source?.width ?? 0}
        height={source?.height ?? 0}
        onCancel={() => {
          // Both steps are needed: cancel makes a pick still under way stale, and clearing the
          // source closes the cropper on a photo already prepared.
          photo.cancel();
          setSource(null);
        }}
        onConfirm={(crop) => {
          // Closes the cropper at once. The source read below is the value from this render, so
          // clearing the state doesn't lose it.
          setSource(null);
          if (!source) return;
          uploadCoverInBackground({
            bookId: set.id,
            title,
            sourceUri: source.uri,
            sourceWidth: source.width,
            sourceHeight: source.height,
            crop,
            familySet: true,
          });
        }}
      />
    </>
  );
  return { ownUrl, isUploading, choose, element };
}
