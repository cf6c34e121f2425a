/*
 * Draws one selectable answer as a pressable card with a radio mark before its children. It holds
 * no state: `chosen` comes from the parent, which has to update it after `onPress`.
 */
import { type ReactNode } from 'react';
import { Pressable } from 'react-native';

import { MIcon } from './symbols';
import { Radius, themedStyles, useColors } from './theme';

interface RadioRowProps {
  chosen: boolean;
  markSize?: number;
  onPress: () => void;
  children: ReactNode;
}

/** One of several answers, on a card of its own. */
export function RadioRow({ chosen, markSize = 20, onPress, children }: RadioRowProps) {
  const s = useStyles();
  const { accentText, ink3 } = useColors();
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={chosen}
      onPress={onPress}
      style={[s.row, chosen && s.chosen]}
    >
      <MIcon
        name={chosen ? 'radioChecked' : 'radioUnchecked'}
        size={markSize}
        color={chosen ? accentText : ink3}
      />
      {children}
    </Pressable>
  );
}

/**
 * The row always has a border, transparent until chosen. Choosing changes only its colour, so the
 * content doesn't shift by 1.5 points.
 */
const useStyles = themedStyles((c) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 14,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  chosen: { borderColor: c.accent },
}));
