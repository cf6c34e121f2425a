/*
 * Asks why a new cover replaces the current one, with both pictures side by side. The choice
 * between another edition and a wrong cover is held as a nullable boolean, and confirming is
 * blocked until it is made. The caller gets the answer and closes the sheet. Asking for another
 * photo takes a different path: the sheet is cancelled first, and the retake follows once it has
 * closed.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { Image } from '@/ui/image';
import { RadioRow } from '@/ui/radio-row';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { SheetHead } from '../page/sheet-head';

interface CoverWhySheetProps {
  visible: boolean;
  currentUri: string | null;
  /** The new cover; null until its preview is ready. */
  newUri: string | null;
  retakeLabel: string;
  /** The caller closes the sheet. */
  onConfirm: (wrong: boolean) => void;
  /** Runs once the sheet is gone. */
  onRetake: () => void;
  onCancel: () => void;
}

/** Is the catalogue's cover that of another edition, or of another book? */
export function CoverWhySheet(props: CoverWhySheetProps) {
  const { visible, currentUri, newUri, retakeLabel, onConfirm, onRetake, onCancel } = props;
  const s = useStyles();
  const { ink3 } = useColors();
  const { coverWrong: t } = useStrings();
  // Null means not answered yet, which is why it is compared with true and false by name: a plain
  // truth test would show the first answer as chosen from the start.
  const [isWrong, setWrong] = useState<boolean | null>(null);
  // Clears the answer given for an earlier cover, so that it cannot be confirmed for the next one.
  useOnOpen(visible, () => setWrong(null));
  const after = useAfterSheet();
  return (
    <BottomSheet
      visible={visible}
      onClose={onCancel}
      onClosed={after.onClosed}
      scroll
      action={{
        label: t.confirm,
        icon: 'check',
        disabled: isWrong === null,
        // The disabled button already stops an unanswered sheet; the check also narrows the type
        // to the boolean that onConfirm takes.
        onPress: () => isWrong !== null && onConfirm(isWrong),
      }}
      secondary={{
        label: retakeLabel,
        // The retake is queued before the sheet is told to close, so it is already waiting when
        // onClosed fires.
        onPress: () => {
          after.then(onRetake);
          onCancel();
        },
      }}
    >
      <SheetHead title={t.askTitle} />
      <View style={s.covers}>
        <Cover uri={currentUri} label={t.now} old />
        <MIcon name="arrowForward" size={22} color={ink3} />
        <Cover uri={newUri} label={t.yours} />
      </View>
      <Text style={s.why}>{t.whyLabel}</Text>
      <View accessibilityRole="radiogroup" accessibilityLabel={t.whyLabel} style={s.answers}>
        <Answer
          label={t.edition}
          sub={t.editionSub}
          chosen={isWrong === false}
          onPress={() => setWrong(false)}
        />
        <Answer
          label={t.wrong}
          sub={t.wrongSub}
          chosen={isWrong === true}
          onPress={() => setWrong(true)}
        />
      </View>
    </BottomSheet>
  );
}

/**
 * Without an address the box keeps its size and placeholder colour, so the row does not shift when
 * the preview arrives. The old cover is dimmed, and the new one has the stronger label.
 */
function Cover({ uri, label, old }: { uri: string | null; label: string; old?: boolean }) {
  const s = useStyles();
  return (
    <View style={s.cover}>
      <View style={[s.picture, old && s.old]}>
        {uri && <Image source={{ uri }} contentFit="cover" style={s.image} />}
      </View>
      <Text style={[s.label, !old && s.yours]}>{label}</Text>
    </View>
  );
}

interface AnswerProps {
  label: string;
  sub: string;
  chosen: boolean;
  onPress: () => void;
}

/**
 * Holds no state of its own: the sheet decides which row is chosen, so choosing one clears the
 * other.
 */
function Answer({ label, sub, chosen, onPress }: AnswerProps) {
  const s = useStyles();
  return (
    <RadioRow chosen={chosen} markSize={22} onPress={onPress}>
      <View style={s.texts}>
        <Text style={s.strong}>{label}</Text>
        <Text style={s.label}>{sub}</Text>
      </View>
    </RadioRow>
  );
}

const useStyles = themedStyles((c) => ({
  covers: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 18,
    marginVertical: 20,
  },
  cover: { alignItems: 'center', gap: 8 },
  picture: {
    width: 96,
    height: 128,
    overflow: 'hidden',
    borderRadius: 10,
    backgroundColor: c.coverPlaceholder,
  },
  old: { opacity: 0.55 },
  image: { flex: 1 },
  label: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  yours: { fontFamily: Font.semibold, color: c.ink },
  why: { fontFamily: Font.medium, fontSize: 13, lineHeight: 19, color: c.ink2 },
  answers: { gap: 10, marginTop: 10 },
  texts: { flex: 1, gap: 1 },
  strong: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
}));
