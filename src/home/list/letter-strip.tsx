/*
 * Turns a finger's position on a strip of letters into picks of a letter. The strip's measured
 * height decides which letters it shows and where each one lies. A pan responder passes touches to
 * pickAt and remembers the letter it returns, so that a drag within one letter isn't reported
 * again.
 */
import { useState } from 'react';
import { PanResponder, View } from 'react-native';

import { SECTION_LETTERS } from '@/lib/title-order';
import { useHandler } from '@/lib/use-handler';
import { Text } from '@/ui/text';
import { Font, ShelfColumn, Space, themedStyles } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

const LETTER_HEIGHT = 14;
const ROOM_FOR_ALL = SECTION_LETTERS.length * LETTER_HEIGHT + 8;

interface LetterStripProps {
  top: number;
  bottom: number;
  /** The letters that have books, each with its row in the list. */
  present: ReadonlyMap<string, number>;
  onPick: (letter: string) => void;
}

/** Letters at the edge of the A–Z shelf, to run a finger over. */
export function LetterStrip({ top, bottom, present, onPick }: LetterStripProps) {
  const { shelfView } = useStrings();
  const s = useStyles();
  const { beside } = useColumn(ShelfColumn);
  const [height, setHeight] = useState(0);
  // A strip too low for the whole alphabet shows just the letters with books, as it does before
  // its first layout. A tall one also offers letters without books, so onPick has to cope with
  // those.
  const letters =
    height >= ROOM_FOR_ALL ? SECTION_LETTERS : SECTION_LETTERS.filter((one) => present.has(one));

  const pickAt = useHandler((y: number, last: string | null) => {
    // The letters stand centred: ten of them in a height of 400 begin at 130, so a touch at 175
    // gives 3, the fourth letter. Touches beyond either end count as the first or last letter.
    const first = (height - letters.length * LETTER_HEIGHT) / 2;
    const at = Math.floor((y - first) / LETTER_HEIGHT);
    const letter = letters[Math.min(letters.length - 1, Math.max(0, at))];
    if (letter !== last) onPick(letter);
    return letter;
  });
  // Made once, so that the last letter outlives a render in the middle of a drag.
  const [handlers] = useState(() => {
    let last: string | null = null;
    const yes = () => true;
    return PanResponder.create({
      onStartShouldSetPanResponder: yes,
      onMoveShouldSetPanResponder: yes,
      onPanResponderTerminationRequest: () => false,
      // Starting from null reports the first letter even if the previous drag ended on it. The
      // column itself ignores touches, so locationY counts from the strip's top.
      onPanResponderGrant: ({ nativeEvent }) => (last = pickAt(nativeEvent.locationY, null)),
      onPanResponderMove: ({ nativeEvent }) => (last = pickAt(nativeEvent.locationY, last)),
    }).panHandlers;
  });
  return (
    <View
      accessible
      accessibilityLabel={shelfView.letterIndex}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      // Otherwise, in a browser, a finger that runs down the letters would pull the list down.
      onTouchStart={(event) => event.stopPropagation()}
      style={[s.strip, { top, bottom, right: beside }]}
      {...handlers}
    >
      <View pointerEvents="none">
        {letters.map((letter) => (
          <Text key={letter} style={[s.letter, present.has(letter) && s.present]}>
            {letter}
          </Text>
        ))}
      </View>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  strip: {
    position: 'absolute',
    width: Space.page,
    alignItems: 'center',
    justifyContent: 'center',
  },
  letter: {
    height: LETTER_HEIGHT,
    lineHeight: LETTER_HEIGHT,
    fontFamily: Font.semibold,
    fontSize: 10,
    textAlign: 'center',
    color: c.iconOff,
  },
  present: { color: c.accentText },
}));
