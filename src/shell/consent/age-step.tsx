/*
 * Asks whether an adult or a minor uses the device and hands the choice to `onAnswer`. It keeps no
 * state and stores nothing: `PrivacyConsent` saves the answer and decides which step follows.
 */
import { Pressable, View } from 'react-native';

import { type AgeAnswer } from '@/store/consent';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * `AgeAnswer` also allows null, which `PrivacyConsent` uses to take an answer back. This step only
 * ever sends `adult` or `minor`.
 */
export function AgeStep({ onAnswer }: { onAnswer: (age: AgeAnswer) => void }) {
  const s = useStyles();
  const t = useStrings().consent;
  // `as const` keeps `age` a literal type; as a plain string it wouldn't fit `onAnswer`. The value
  // also serves as the React key, so it has to be unique.
  const answers = [
    { age: 'adult', label: t.ageAdult, hint: t.ageAdultHint },
    { age: 'minor', label: t.ageMinor, hint: t.ageMinorHint },
  ] as const;
  return (
    <>
      <Text accessibilityRole="header" style={s.title}>
        {t.ageTitle}
      </Text>
      <View style={s.answers}>
        {answers.map(({ age, label, hint }) => (
          <Pressable
            key={age}
            accessibilityRole="button"
            onPress={() => onAnswer(age)}
            style={({ pressed }) => [s.answer, pressed && s.pressed]}
          >
            <Text style={s.label}>{label}</Text>
            <Text style={s.hint}>{hint}</Text>
          </Pressable>
        ))}
      </View>
      <Text style={s.note}>{t.ageNote}</Text>
    </>
  );
}

/**
 * `flex: 1` gives both answers the same width, however long their labels are.
 */
const useStyles = themedStyles((c) => ({
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink, textAlign: 'center' },
  answers: { flexDirection: 'row', gap: 12, marginTop: 22 },
  answer: {
    flex: 1,
    alignItems: 'center',
    paddingVertical: 26,
    paddingHorizontal: 4,
    gap: 4,
    borderRadius: Radius.card,
    backgroundColor: c.tint,
  },
  pressed: { backgroundColor: c.accent3 },
  label: {
    fontFamily: Font.semibold,
    fontSize: 18,
    lineHeight: 25,
    color: c.tintInk,
    textAlign: 'center',
  },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.tintInk },
  note: {
    marginTop: 16,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
    textAlign: 'center',
  },
}));
