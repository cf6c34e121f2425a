/*
 * Builds a row's content once, then wraps it in a plain view or a button, depending on whether
 * there is an `onPress`. From start to end it holds `left`, the title with its smaller line, the
 * value, and then either `right` or a chevron.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { IconChevronRight } from '../icons';
import { Text } from '../text';
import { Font, themedStyles, useColors } from '../theme';

interface SettingRowProps {
  title: ReactNode;
  sub?: string | null;
  subColor?: string;
  /** The setting's value, written small at the end of the row. */
  value?: string | number | null;
  valueColor?: string;
  titleColor?: string;
  left?: ReactNode;
  /** Takes the place of the chevron. */
  right?: ReactNode;
  onPress?: () => void;
  disabled?: boolean;
  chevron?: boolean;
}

/** One line of a list of settings. */
export function SettingRow({
  title,
  sub,
  subColor,
  value,
  valueColor,
  titleColor,
  left,
  right,
  onPress,
  disabled = false,
  chevron = true,
}: SettingRowProps) {
  const s = useStyles();
  const c = useColors();
  // A disabled row with an `onPress` is still drawn as a button, but takes no presses and loses
  // its chevron.
  const pressable = !!onPress && !disabled;
  // Empty texts and null are left out, and so is a `value` of the number 0. `right` yields to the
  // chevron only when null or undefined; passing false leaves the end of the row empty.
  const content = (
    <>
      {left}
      <View style={s.texts}>
        {typeof title === 'string' ? (
          <Text style={[s.title, !!titleColor && { color: titleColor }]}>{title}</Text>
        ) : (
          title
        )}
        {!!sub && <Text style={[s.sub, !!subColor && { color: subColor }]}>{sub}</Text>}
      </View>
      {!!value && <Text style={[s.value, !!valueColor && { color: valueColor }]}>{value}</Text>}
      {right ??
        (pressable && chevron && (
          <IconChevronRight size={16} color={c.chevron} strokeWidth={2.2} />
        ))}
    </>
  );
  // Without a handler the row isn't announced as a button.
  if (!onPress) return <View style={s.row}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      disabled={!pressable}
      onPress={onPress}
      style={({ pressed }) => [s.row, pressed && s.pressed]}
    >
      {content}
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 11,
    paddingHorizontal: 15,
    paddingVertical: 13,
  },
  pressed: { backgroundColor: c.line },
  texts: { flex: 1, gap: 4 },
  title: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 11, lineHeight: 16, color: c.ink3 },
  value: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
}));
