/*
 * Lays out a setting as a label with a hint below it on the left and whatever control the caller
 * passes as `children` on the right. It holds no state.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, themedStyles, whiteA } from '@/ui/theme';

interface NoteRowProps {
  label: string;
  hint: string;
  dark: boolean;
  children: ReactNode;
}

/** One of the settings of a note, with its control. */
export function NoteRow({ label, hint, dark, children }: NoteRowProps) {
  const s = useStyles();
  return (
    <View style={s.row}>
      <View style={s.texts}>
        <Text style={[s.label, dark && s.labelOnDark]}>{label}</Text>
        <Text style={[s.hint, dark && s.hintOnDark]}>{hint}</Text>
      </View>
      {children}
    </View>
  );
}

/**
 * `flex: 1` gives the texts the width that the control leaves over, so a long hint wraps instead
 * of pushing the control out.
 */
const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  texts: { flex: 1, gap: 2 },
  label: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  labelOnDark: { color: whiteA(0.94) },
  hint: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  hintOnDark: { color: whiteA(0.62) },
}));
