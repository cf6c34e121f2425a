/*
 * Draws a hint and a camera button, and leaves the question that a press raises to the parent's
 * `ask`. The answers offered there come from `usePhotoPick`, whose callback hands the picked
 * photos to a background job under the set's id and title.
 */
import { Pressable, View } from 'react-native';

import { submitSetPhotosInBackground, subscribeSetPhotos } from '@/jobs/set-photos';
import { IconCamera } from '@/ui/icons';
import { type OptionSheetSpec } from '@/ui/option-sheet';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { useRunning } from '@/book/use-running';
import { usePhotoPick } from './use-photo-pick';

/**
 * Enforced by `usePhotoPick` alone: the submitting callback passes on all uris it gets, uncounted.
 */
const MOST_PHOTOS = 4;

interface BoxPhotosProps {
  setId: string;
  title: string;
  reload: () => void;
  ask: (question: OptionSheetSpec) => void;
}

/** Offers to photograph the back of the box, which tells which of the catalogue's sets this is. */
export function BoxPhotos({ setId, title, reload, ask }: BoxPhotosProps) {
  const t = useStrings();
  const s = useStyles();
  const { accentText } = useColors();
  // No busy flag is kept here: this value alone disables the button, dims it and switches its
  // label.
  const isReading = useRunning(subscribeSetPhotos, setId, reload);

  const { options } = usePhotoPick(
    (uris) => submitSetPhotosInBackground({ setId, title, uris }),
    MOST_PHOTOS,
  );
  // A press submits nothing by itself; photos go out only through the callback above.
  const choose = () =>
    ask({ title: t.familySet.shootTitle, intro: t.familySet.shootIntro, options });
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

/**
 * Without `alignSelf` the button would stretch across the column; `minHeight` lets it grow with
 * larger text.
 */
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
