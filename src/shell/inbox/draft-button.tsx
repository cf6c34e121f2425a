/*
 * Draws one pill-shaped button for the row at the foot of a draft's card, with an optional icon
 * before its label.
 */
import { type ReactNode } from 'react';
import { Pressable } from 'react-native';

import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

interface DraftButtonProps {
  label: string;
  onPress: () => void;
  /**
   * Swaps the background and the label colour together, since each is only readable with its
   * partner.
   */
  strong?: boolean;
  icon?: ReactNode;
}

export function DraftButton({ label, onPress, strong, icon }: DraftButtonProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [s.button, strong && s.strong, pressed && s.pressed]}
    >
      {icon}
      <Text numberOfLines={1} style={[s.label, strong && s.strongLabel]}>
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * `flex: 1` gives the buttons of a row equal widths, and `flexShrink` lets a long label be cut
 * inside its pill. The height of 42 is also that of the spinner in `DraftCard`, so the card keeps
 * its size while a draft is busy.
 */
const useStyles = themedStyles((c) => ({
  button: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    height: 42,
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.chip,
  },
  strong: { backgroundColor: c.chrome },
  pressed: { opacity: 0.75 },
  label: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 14, color: c.ink2 },
  strongLabel: { color: c.onChrome },
}));
