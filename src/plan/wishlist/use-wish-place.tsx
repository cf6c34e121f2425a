/*
 * Leads from a question about a shelved book, through the choice of camera or library and the
 * editor, to savePlace. `asked` opens the question and `photo` opens the editor; between the two
 * neither is set, so the `book` ref carries the book along. Where one sheet follows another, the
 * next step is queued and runs once the first has closed. Cancelling, or a pick that yields no
 * photo, clears the ref, while a failed save keeps both book and photo for another try.
 */
import { useRef, useState } from 'react';
import { View } from 'react-native';

import { notify } from '@/capsule';
import { useAction } from '@/lib/use-action';
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { type EditedPicture, editPicture } from '@/platform/picture';
import { type LocationDraft, LocationEditor } from '@/places/editor/location-editor';
import { listRecentLocationNames } from '@/store/locations';
import { BottomSheet } from '@/ui/bottom-sheet';
import { IconCamera, IconCheckCircle, IconPhoto } from '@/ui/icons';
import { useOptionSheet } from '@/ui/option-sheet';
import { Text } from '@/ui/text';
import { Font, ON_DARK, themedStyles, useColors } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { savePlace, type ShelvedBook } from './save-place';

const PHOTO = { width: 1280, quality: 0.75 };

/**
 * Offers to photograph the place where a wished book has been put. The list has to render
 * `element`.
 */
export function useWishPlace() {
  const t = useStrings();
  const s = useStyles();
  const { accent } = useColors();
  const options = useOptionSheet();
  // The book the question is about; null closes the sheet. It is kept apart from `book`, which is
  // only set once the user agrees to take a photo.
  const [asked, setAsked] = useState<ShelvedBook | null>(null);
  const [photo, setPhoto] = useState<EditedPicture | null>(null);
  const [recentNames, setRecentNames] = useState<string[]>([]);
  /** The book whose place the user is photographing; null again once that has ended in any way. */
  const book = useRef<ShelvedBook | null>(null);
  // One queue for each sheet that is followed by the choice of source: the question, and the
  // editor when a photo is retaken.
  const afterPrompt = useAfterSheet();
  const afterEditor = useAfterSheet();
  const forget = () => void (book.current = null);

  // Picks and edits one photo, then opens the editor by setting `photo`. `taken` is filled only
  // when that is about to happen, so the `finally` block can tell success from a denial, a cancel,
  // an error or a hook that is no longer live, and forgets the book in those cases.
  const shoot = useAction(async (live, from: PhotoOrigin) => {
    let taken: EditedPicture | null = null;
    try {
      const picked = await pickPhotos(from, { quality: 0.7 });
      if (picked.kind === 'denied') {
        notify(from === 'camera' ? t.needCameraPerm : t.needLibraryPerm, { tone: 'error' });
      }
      // A denial ends here too, after its message. The `finally` block still runs on this return.
      if (picked.kind !== 'ok') return;
      const edited = await editPicture(picked.photos[0]!.uri, () => PHOTO);
      const names = await listRecentLocationNames();
      // Comes after the last await and before any state is set; `taken` is still null here, so the
      // book is forgotten.
      if (!live()) return;
      taken = edited;
      // Loaded before the editor opens, so that the names are there from its first render.
      setRecentNames(names);
      setPhoto(taken);
    } finally {
      if (!taken) forget();
    }
  });

  const chooseSource = () =>
    options.show({
      title: t.locationTitle,
      onCancel: forget,
      options: [
        { label: t.coverCamera, icon: <IconCamera />, onPress: () => shoot.run('camera') },
        { label: t.coverLibrary, icon: <IconPhoto />, onPress: () => shoot.run('library') },
      ],
    });

  // Stores the place and only then closes the editor. If savePlace throws, the lines below it are
  // skipped, so the photo and the book stay.
  const save = useAction(async (live, { base64, name }: LocationDraft) => {
    const target = book.current;
    // `||` and not `??`: an empty picture in the draft also falls back to the photo that was
    // taken.
    const picture = base64 || photo?.base64;
    if (!target || !picture) throw new Error(t.locationSave);
    await savePlace(target, name, picture);
    if (!live()) return;
    setPhoto(null);
    forget();
  });

  const element = (
    <>
      <BottomSheet
        dark
        visible={asked !== null}
        onClose={() => setAsked(null)}
        onClosed={afterPrompt.onClosed}
        action={{
          label: t.wishlistPage.locShoot,
          icon: 'camera',
          onPress() {
            // Copied to the ref because `asked` turns null below to close the sheet, and the later
            // steps still need the book.
            book.current = asked;
            // Queued before the sheet is told to close, so the follow-up is in place when
            // `onClosed` fires.
            afterPrompt.then(chooseSource);
            setAsked(null);
          },
        }}
        dismiss={{ label: t.wishlistPage.locLater, onPress: () => setAsked(null) }}
      >
        <View style={s.line}>
          <IconCheckCircle size={22} color={accent} />
          <Text accessibilityRole="header" numberOfLines={3} style={s.title}>
            {asked && t.wishlistPage.locTitle(asked.title)}
          </Text>
        </View>
        <Text style={s.sub}>{t.wishlistPage.locSub}</Text>
      </BottomSheet>
      {options.element}
      <LocationEditor
        visible={photo !== null}
        photoUri={photo?.uri ?? null}
        saveLabel={t.common.save}
        recentNames={recentNames}
        busy={save.busy}
        onCancel={() => {
          // Closing in the middle of a save would drop the photo and the book that a retry needs
          // if the save fails.
          if (save.busy) return;
          setPhoto(null);
          forget();
        }}
        onRetake={() => {
          // A retake during a save would start a second photo for a book that is just being
          // stored.
          if (save.busy) return;
          // The book isn't forgotten here, since the new photo is for the same one. Cancelling the
          // choice of source forgets it.
          afterEditor.then(chooseSource);
          setPhoto(null);
        }}
        onSave={save.run}
        onClosed={afterEditor.onClosed}
      />
    </>
  );
  // Several books may be shelved by quick taps: the question about the first one stays.
  const ask = (shelved: ShelvedBook) => setAsked((open) => open ?? shelved);
  return { ask, element };
}

const useStyles = themedStyles(() => ({
  line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 18, lineHeight: 26, color: ON_DARK.ink },
  sub: {
    marginTop: 6,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: ON_DARK.ink2,
  },
}));
