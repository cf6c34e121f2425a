/*
 * Draws a pressable pill with an optional icon before its label, filled with the accent colour or,
 * when outlined, transparent with a thin border.
 */
import { type ReactElement } from 'react';
import { Pressable } from 'react-native';

import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

interface CardButtonProps {
  label: string;
  icon?: ReactElement;
  /** For a second choice beside a filled button. */
  outlined?: boolean;
  onPress: () => void;
}

/** The button of a card on the book's page. */
export function CardButton({ label, icon, outlined = false, onPress }: CardButtonProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [s.button, outlined && s.outlined, pressed && s.pressed]}
    >
      {icon}
      <Text style={[s.label, outlined && s.outlinedLabel]}>{label}</Text>
    </Pressable>
  );
}

/**
 * The label may shrink and wrap, so the height is a minimum: one line needs 20 + 2 × 9 = 38 and is
 * raised to 42, while two lines grow the pill to 58. `outlined` and `pressed` come after `button`
 * in the style list, so their values win.
 */
const useStyles = themedStyles((c) => ({
  button: {
    flexShrink: 1,
    minHeight: 42,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 7,
    paddingVertical: 9,
    paddingHorizontal: 18,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  outlined: { borderWidth: 1, borderColor: c.hairline, backgroundColor: 'transparent' },
  pressed: { opacity: 0.7 },
  label: {
    flexShrink: 1,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.onAccent,
  },
  outlinedLabel: { color: c.ink2 },
}));
