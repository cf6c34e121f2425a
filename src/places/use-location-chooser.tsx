import { type ReactNode, useRef, useState } from 'react';

import { errorText } from '@/api/errors';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { useHandler } from '@/lib/use-handler';
import { useLive } from '@/lib/use-live';
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { type EditedPicture, editPicture } from '@/platform/picture';
import {
  type Bookcase,
  createLocation,
  listRecentLocationNames,
  renameLocation,
} from '@/store/locations';
import { sync } from '@/sync';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { type LocationDraft, LocationEditor } from './editor/location-editor';
import { LocationRows } from './location-rows';
import { ShelfSpotsLayer } from './spots/shelf-spots-layer';

const PHOTO_WIDTH = 1280;
const PHOTO_QUALITY = 0.75;

interface LocationChooserOptions {
  /** Whether the user may add bookcases and change their spots. */
  canEdit: boolean;
  /** Where the book or set stands now. `leafId` is the exact place: a spot, photo or bookcase. */
  current: { shelfId: string | null; leafId: string | null } | null;
  onChosen: (locationId: string) => void;
  /** Called when a new bookcase is stored. Its spots are shown once the promise is fulfilled. */
  onCreated: (shelfId: string) => Promise<void>;
  /** Called when the user wants another photo, once the editor is gone. */
  onRetake: () => void;
  /** Called when the user has left the spots without choosing a place. */
  onBack?: () => void;
  onFail: (text: string) => void;
}

export interface LocationChooser {
  /** Begins with a photo of a new bookcase. */
  shoot: (from: PhotoOrigin) => Promise<void>;
  /** Begins with a choice among these bookcases. */
  pickExisting: (bookcases: Bookcase[]) => void;
  /** What the screen draws over its content. */
  element: ReactNode;
}

/** Asks where something stands at home: a bookcase, new or known, and then the spot on its photo. */
export function useLocationChooser(options: LocationChooserOptions): LocationChooser {
  const { canEdit, current } = options;
  const t = useStrings();
  const begin = useLive();
  const [bookcases, setBookcases] = useState<Bookcase[] | null>(null);
  const [target, setTarget] = useState<{ shelfId: string; leafId: string | null } | null>(null);
  const [photo, setPhoto] = useState<EditedPicture | null>(null);
  const [recentNames, setRecentNames] = useState<string[]>([]);
  const [busy, setBusy] = useState(false);
  const afterSheet = useAfterSheet();
  const afterEditor = useAfterSheet();
  /**
   * The bookcase made from this photo, once it is stored. When a later step has failed and the user
   * saves again, no second bookcase is made.
   */
  const created = useRef<string | null>(null);

  const shoot = useHandler(async (from: PhotoOrigin) => {
    const live = begin();
    try {
      const picked = await pickPhotos(from, { quality: 0.7 });
      if (picked.kind === 'denied') {
        options.onFail(from === 'camera' ? t.needCameraPerm : t.needLibraryPerm);
      }
      if (picked.kind !== 'ok') return;
      const { uri } = picked.photos[0]!;
      const taken = await editPicture(uri, () => ({ width: PHOTO_WIDTH, quality: PHOTO_QUALITY }));
      const names = await listRecentLocationNames();
      if (!live()) return;
      created.current = null;
      setRecentNames(names);
      setPhoto(taken);
    } catch (error) {
      if (live()) options.onFail(errorText(error));
    }
  });

  const save = async ({ name, base64 }: LocationDraft) => {
    if (busy) return;
    const live = begin();
    const guard = scopeGuard();
    setBusy(true);
    try {
      const picture = base64 || photo?.base64;
      if (!picture) return options.onFail(t.scan.locPhotoFailed);
      if (created.current) await guard(renameLocation(created.current, name));
      else created.current = await guard(createLocation(name, picture));
      const shelfId = created.current;
      await guard(options.onCreated(shelfId));
      if (!live()) return;
      setPhoto(null);
      setTarget({ shelfId, leafId: null });
    } catch (error) {
      if (!(error instanceof ScopeLeft)) options.onFail(errorText(error));
    } finally {
      setBusy(false);
      if (created.current) void sync();
    }
  };

  const closeSheet = (then: () => void) => {
    afterSheet.then(then);
    setBookcases(null);
  };
  const element = (
    <>
      <BottomSheet
        visible={bookcases !== null}
        onClose={() => setBookcases(null)}
        onClosed={afterSheet.onClosed}
        closeX
      >
        <SheetTitle style={{ marginBottom: 16 }}>{t.locationPickTitle}</SheetTitle>
        <LocationRows
          items={bookcases ?? []}
          selectedId={current?.shelfId}
          onNew={canEdit ? () => closeSheet(() => void shoot('camera')) : undefined}
          onPick={({ id }) =>
            closeSheet(() =>
              setTarget({
                shelfId: id,
                leafId: id === current?.shelfId ? current.leafId : null,
              }),
            )
          }
        />
      </BottomSheet>
      <LocationEditor
        visible={photo !== null}
        photoUri={photo?.uri ?? null}
        saveLabel={t.locationSave}
        recentNames={recentNames}
        busy={busy}
        onCancel={() => !busy && setPhoto(null)}
        onRetake={() => {
          if (busy) return;
          afterEditor.then(options.onRetake);
          setPhoto(null);
        }}
        onSave={save}
        onClosed={afterEditor.onClosed}
      />
      <ShelfSpotsLayer
        visible={target !== null}
        shelfId={target?.shelfId ?? null}
        initialSpotId={target?.leafId}
        initialPhotoId={target?.leafId}
        mode="pick"
        canEdit={canEdit}
        onPick={({ id }) => {
          setTarget(null);
          options.onChosen(id);
        }}
        onBack={() => {
          setTarget(null);
          options.onBack?.();
        }}
        onChanged={() => void sync()}
      />
    </>
  );
  return { shoot, pickExisting: setBookcases, element };
}
