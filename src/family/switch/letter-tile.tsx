/*
 * Draws a rounded square with the first character of a name, or '?' when the name is empty.
 * Spreading the string splits it by code points, so an emoji made of a surrogate pair is not cut
 * in half.
 */
import { View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

interface LetterTileProps {
  name: string;
  /**
   * Corner and letter scale with it: a size of 40 gives a radius of 12 and a font size of 18.
   */
  size: number;
  lit?: boolean;
}

/** Stands for a family, by its first character. */
export function LetterTile({ name, size, lit = false }: LetterTileProps) {
  const s = useStyles();
  return (
    <View
      aria-hidden
      style={[s.tile, { width: size, height: size, borderRadius: size * 0.3 }, lit && s.lit]}
    >
      <Text style={[s.letter, { fontSize: size * 0.45 }, lit && s.litLetter]}>
        {[...name][0] ?? '?'}
      </Text>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  tile: { alignItems: 'center', justifyContent: 'center', backgroundColor: c.chip },
  lit: { backgroundColor: c.accent },
  letter: { fontFamily: Font.bold, color: c.ink3 },
  litLetter: { color: c.onAccent },
}));
