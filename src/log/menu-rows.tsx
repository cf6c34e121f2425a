/*
 * Draws a list of buttons for a dark background, each running its own action, and can disable and
 * dim them all together.
 */
import { Pressable, type StyleProp, type TextStyle, View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles } from '@/ui/theme';

interface MenuRow {
  /**
   * Also the React key, so two rows of one menu can't share a label.
   */
  label: string;
  /**
   * Applied after the usual label style, so it can override the colour or font of a single row.
   */
  style?: StyleProp<TextStyle>;
  act: () => void;
}

/** What a dark sheet offers, one below the other. */
export function MenuRows({ rows, disabled = false }: { rows: MenuRow[]; disabled?: boolean }) {
  const s = useStyles();
  return (
    <View style={s.rows}>
      {rows.map(({ label, style, act }) => (
        <Pressable
          key={label}
          accessibilityRole="button"
          disabled={disabled}
          onPress={act}
          style={({ pressed }) => [s.row, pressed && s.pressed, disabled && s.dimmed]}
        >
          <Text style={[s.label, style]}>{label}</Text>
        </Pressable>
      ))}
    </View>
  );
}

/**
 * The hidden overflow cuts the pressed background of the first and last row to the rounded
 * corners.
 */
const useStyles = themedStyles(() => ({
  rows: {
    marginTop: 16,
    borderRadius: Radius.inner,
    overflow: 'hidden',
    backgroundColor: ON_DARK.fill,
  },
  row: { minHeight: 56, justifyContent: 'center', paddingHorizontal: 18 },
  pressed: { backgroundColor: ON_DARK.pressed },
  dimmed: { opacity: 0.5 },
  label: { fontFamily: Font.medium, fontSize: 16, lineHeight: 22, color: ON_DARK.ink },
}));
