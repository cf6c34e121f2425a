/*
 * Offers a button for photographing a set's box and hands the photos on to be read. A press has
 * the parent's sheet ask for camera or library, then `shoot` picks the photos and submits them as
 * a background job. The busy state isn't kept here but comes from `useRunning`, which follows that
 * job by `setId`.
 */
import { useRef } from 'react';
import { Pressable, View } from 'react-native';

import { notify } from '@/capsule';
import { submitSetPhotosInBackground, subscribeSetPhotos } from '@/jobs/set-photos';
import { failureSlot } from '@/lib/failure';
import { useLive } from '@/lib/use-live';
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { IconCamera, IconPhoto } from '@/ui/icons';
import { type OptionSheetSpec } from '@/ui/option-sheet';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { useRunning } from '../use-running';

const MOST_PHOTOS = 4;

interface BoxPhotosProps {
  setId: string;
  title: string;
  reload: () => void;
  ask: (question: OptionSheetSpec) => void;
}

/** The back of a box tells which of the catalogue's sets this is. */
export function BoxPhotos({ setId, title, reload, ask }: BoxPhotosProps) {
  const t = useStrings();
  const s = useStyles();
  const { accentText } = useColors();
  const begin = useLive();
  // Numbers the picks. It is a ref because `shoot` must see the latest number after its wait, and
  // a new number needs no redraw.
  const picks = useRef(0);
  const isReading = useRunning(subscribeSetPhotos, setId, reload);

  const shoot = async (from: PhotoOrigin) => {
    const live = begin();
    const pick = ++picks.current;
    // With two picks open, the first holds number 1 but finds 2 in `picks.current`, so its late
    // answer is dropped.
    const isNewest = () => live() && pick === picks.current;
    try {
      // The camera gives one photo at a time, the library up to four.
      const picked = await pickPhotos(from, { limit: from === 'camera' ? 1 : MOST_PHOTOS });
      // A browser's file dialog may be answered long after the next one was opened.
      if (!isNewest()) return;
      if (picked.kind === 'denied') {
        const text = from === 'camera' ? t.needCameraPerm : t.needLibraryPerm;
        notify(text, { tone: 'error' });
      }
      // Ends a refused pick, which was told above, as well as one that ended without photos for
      // another reason, about which nothing is said.
      if (picked.kind !== 'ok') return;
      const uris = picked.photos.map(({ uri }) => uri);
      await submitSetPhotosInBackground({ setId, title, uris });
    } catch (error) {
      // A failure of an overtaken pick stays silent, like its answer, so that it can't disturb the
      // newer one.
      if (isNewest()) failureSlot.call(error);
    }
  };
  const choose = () =>
    ask({
      title: t.familySet.shootTitle,
      intro: t.familySet.shootIntro,
      options: [
        { label: t.coverCamera, icon: <IconCamera />, onPress: () => void shoot('camera') },
        { label: t.coverLibrary, icon: <IconPhoto />, onPress: () => void shoot('library') },
      ],
    });
  return (
    <View style={s.prompt}>
      <Text style={s.hint}>{t.familySet.shootHint}</Text>
      <Pressable
        accessibilityRole="button"
        disabled={isReading}
        onPress={choose}
        style={[s.button, isReading && s.busy]}
      >
        <IconCamera size={17} color={accentText} />
        <Text style={s.label}>{isReading ? t.familySet.shootBusy : t.familySet.shootAction}</Text>
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  prompt: { gap: 12, marginTop: 14, paddingTop: 14, borderTopWidth: 1, borderTopColor: c.line },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink2 },
  button: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 7,
    paddingHorizontal: 16,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  busy: { opacity: 0.55 },
  label: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.tintInk },
}));
