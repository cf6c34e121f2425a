/*
 * Lays out offered words as a row of pressable chips. It keeps no state: a press hands the whole
 * offered word to onPick, so a sentence or meaning that came with it reaches the caller too.
 */
import { Pressable } from 'react-native';

import { ChipScroll } from '@/ui/chip-scroll';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles, useColors } from '@/ui/theme';

import { type OfferedWord } from './word-draft';

interface WordChipsProps {
  /**
   * The text of a word is its React key, so the list must not hold the same word twice.
   */
  words: OfferedWord[];
  /** The margin of the sheet that the row stands in. */
  inset?: number;
  onPick: (word: OfferedWord) => void;
}

/** Words that are offered to be marked. */
export function WordChips({ words, inset, onPick }: WordChipsProps) {
  const s = useStyles();
  const { immersive } = useColors();
  return (
    <ChipScroll ownSwipe inset={inset} fadeColor={immersive}>
      {words.map((word) => (
        <Pressable
          key={word.word}
          accessibilityRole="button"
          hitSlop={{ top: 5, bottom: 5 }}
          onPress={() => onPick(word)}
          style={s.chip}
        >
          <Text style={s.text}>{word.word}</Text>
        </Pressable>
      ))}
    </ChipScroll>
  );
}

/**
 * With the hitSlop of 5 above and below, a chip 36 high can be pressed over a height of 46.
 */
const useStyles = themedStyles(() => ({
  chip: {
    height: 36,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: ON_DARK.fill,
  },
  text: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: ON_DARK.ink },
}));
