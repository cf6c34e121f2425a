import { View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

/** Under way, done, or over without a result. */
export type ChipTone = 'open' | 'ok' | 'dim';

/** What became of something that the user has sent to the service, such as a correction. */
export function StatusChip({ tone, label }: { tone: ChipTone; label: string }) {
  const s = useStyles();
  return (
    <View style={[s.chip, s[tone]]}>
      <Text style={[s.label, s[`${tone}Label`]]}>{label}</Text>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  chip: { paddingHorizontal: 9, paddingVertical: 3, borderRadius: Radius.pill },
  label: { fontFamily: Font.semibold, fontSize: 11, lineHeight: 15 },
  open: { backgroundColor: c.tint },
  openLabel: { color: c.tintInk },
  ok: { backgroundColor: c.successTint },
  okLabel: { color: c.success },
  dim: { backgroundColor: c.chipSoft },
  dimLabel: { color: c.ink3 },
}));
