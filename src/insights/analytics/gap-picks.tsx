/*
 * Names the ability and pages through the books for it. The turn is the only state, and the covers
 * are worked out from it at each render. The button for the next page appears only if the books
 * don't all fit on one.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { type UiStrings } from '@/strings';
import { IconRefresh } from '@/ui/icons';
import { Text } from '@/ui/text';
import { useColors } from '@/ui/theme';

import { type AbilityGap } from '../figures/content';
import { CoverStrip } from '../kit/covers';
import { type SectionStyles } from './section-styles';

const SHOWN = 5;

interface GapPicksProps {
  s: SectionStyles;
  gap: AbilityGap;
  t: UiStrings;
  onOpenBook: (bookId: string) => void;
}

/**
 * The ability that comes short, and unread books at home that could make up for it, five at a time.
 */
export function GapPicks({ s, gap: { key, books, total }, t, onOpenBook }: GapPicksProps) {
  const { accentText } = useColors();
  const { gapLine, gapBooks, gapShuffle } = t.analytics;
  const [turn, setTurn] = useState(0);
  // The slice only sets how many covers there are; the books come from the index. Of 7 books, turn
  // 1 shows those at 5, 6, 0, 1 and 2. A shorter list isn't repeated, and an empty one never
  // reaches the modulo.
  const shown = books.slice(0, SHOWN).map((_, at) => books[(turn * SHOWN + at) % books.length]);
  return (
    <>
      <View style={s.gapHead}>
        <Text style={s.gapText}>
          {[gapLine(t.abilityLabels[key]), ...(total > 0 ? [gapBooks(total)] : [])].join(' · ')}
        </Text>
        {books.length > SHOWN && (
          <Pressable
            accessibilityRole="button"
            hitSlop={12}
            onPress={() => setTurn(turn + 1)}
            style={s.shuffle}
          >
            <IconRefresh size={13} color={accentText} />
            <Text style={s.shuffleText}>{gapShuffle}</Text>
          </Pressable>
        )}
      </View>
      {shown.length > 0 && <CoverStrip books={shown} onPress={onOpenBook} width={40} />}
    </>
  );
}
