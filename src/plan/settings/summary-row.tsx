/*
 * Draws a pressable row with an icon, a label, a value and a chevron, and an optional second line
 * below. It keeps no state: the caller passes texts that are ready to show and handles the press.
 */
import { Pressable, View } from 'react-native';

import { type GlyphName, MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

interface SummaryRowProps {
  label: string;
  icon: GlyphName;
  value: string;
  /**
   * Undefined or empty, it adds no line. The `!!` turns '' into false, so that no bare string is
   * placed outside a `Text`.
   */
  sub?: string;
  onPress: () => void;
}

/** One setting of the plan, with its current value. */
export function SummaryRow({ label, icon, value, sub, onPress }: SummaryRowProps) {
  const s = useStyles();
  const c = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [s.row, pressed && s.pressed]}
    >
      <View style={s.line}>
        <MIcon name={icon} size={20} color={c.ink3} />
        <Text style={s.label}>{label}</Text>
        <Text numberOfLines={1} style={s.value}>
          {value}
        </Text>
        <MIcon name="chevronRight" size={18} color={c.chevron} />
      </View>
      {!!sub && (
        <Text numberOfLines={2} style={s.sub}>
          {sub}
        </Text>
      )}
    </Pressable>
  );
}

/**
 * The left margin of `sub` is the icon's 20 plus the gap of 10, which starts the second line right
 * below the label.
 */
const useStyles = themedStyles((c) => ({
  row: { minHeight: 54, justifyContent: 'center', paddingVertical: 13, paddingHorizontal: 16 },
  pressed: { backgroundColor: c.surfaceAlt },
  line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  label: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  value: {
    flex: 1,
    textAlign: 'right',
    fontFamily: Font.regular,
    fontSize: 13.5,
    lineHeight: 19,
    color: c.ink3,
  },
  sub: {
    marginTop: 3,
    marginLeft: 30,
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 18,
    color: c.ink3,
  },
}));
