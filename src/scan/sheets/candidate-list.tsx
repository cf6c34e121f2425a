import { type ReactNode, useState } from 'react';
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { scrolledToEnd } from '@/ui/fade-scroll';
import { ScrollFade } from '@/ui/scroll-fade';

const GAP = 10;
/** The height of a card, as long as the real one isn't measured. */
const CARD = 96;
/** The height that the rest of the sheet takes. */
const AROUND = 290;

/** As many whole cards as fit, and half of one more; null where all of them fit. */
export function listHeight(count: number, content: number, room: number): number | null {
  const card = content && count > 0 ? (content - GAP * (count - 1)) / count : CARD;
  const whole = Math.max(1, Math.floor((room - card / 2) / (card + GAP)));
  const height = Math.round(whole * (card + GAP) + card / 2);
  return (content || count * (card + GAP) - GAP) > height + 1 ? height : null;
}

interface CandidateListProps {
  /** How many cards the list has. */
  count: number;
  children: ReactNode;
}

export function CandidateList({ count, children }: CandidateListProps) {
  const window = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const [content, setContent] = useState(0);
  const [atEnd, setAtEnd] = useState(false);
  const height = listHeight(count, content, window.height - top - bottom - AROUND);
  return (
    <View style={height !== null && { height }}>
      <ScrollView
        nestedScrollEnabled
        scrollEnabled={height !== null}
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={32}
        onScroll={(event) => setAtEnd(scrolledToEnd(event))}
        onContentSizeChange={(_, measured) => setContent(measured)}
        contentContainerStyle={{ gap: GAP }}
      >
        {children}
      </ScrollView>
      <ScrollFade visible={height !== null && !atEnd} />
    </View>
  );
}
