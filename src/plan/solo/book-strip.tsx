/*
 * Shows books in a strip that scrolls sideways, marks the chosen one and brings the target towards
 * the middle. Layout, content size and scroll events all feed one ref of measurements. From it,
 * `look` derives which edges fade out, and `jump` works out where to scroll. The two sizes arrive
 * in separate events, so `jump` runs on both and scrolls only once both are known.
 */
import { useRef, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';

import { clamp } from '@/lib/clamp';
import { useHandler } from '@/lib/use-handler';
import { asChosen } from '@/platform/as-chosen';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconPlus } from '@/ui/icons';
import { ScrollFade } from '@/ui/scroll-fade';
import { KeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type LogChoice } from './page-entry';

/**
 * `jump` calculates positions from the card width and the gap instead of measuring, so the styles
 * must go on using these constants.
 */
const CARD = 150;
const GAP = 8;
const FADE = 28;

interface BookStripProps {
  choices: LogChoice[];
  chosen: string | null;
  /** The strip scrolls to this book, until the user has dragged the strip. */
  target: string | null;
  onChoose: (choice: LogChoice) => void;
  onOther?: () => void;
}

/** The books from which the user chooses the one that was read. */
export function BookStrip({ choices, chosen, target, onChoose, onOther }: BookStripProps) {
  const s = useStyles();
  const { ink3, sheet } = useColors();
  const { school: t } = useStrings().planPage;
  const scroll = useRef<ScrollView>(null);
  // A ref, because these numbers change while scrolling and aren't drawn themselves. `draggedFrom`
  // is the target at the time of the last drag.
  const seen = useRef({ offset: 0, view: 0, content: 0, draggedFrom: null as string | null });
  const [more, setMore] = useState({ left: false, right: false });

  // Stores the change first, then derives the fades. The margin of 2 ignores tiny remainders at
  // either end: with a view of 350 and a content of 940, the right fade shows while the offset is
  // below 588.
  const look = useHandler((change: Partial<typeof seen.current>) => {
    const { offset, view, content } = Object.assign(seen.current, change);
    const left = offset > 2;
    const right = offset < content - view - 2;
    // Handing back the same object lets React skip the update when neither fade changes, as during
    // most of a scroll.
    setMore((was) => (was.left === left && was.right === right ? was : { left, right }));
  });
  const jump = (change: Partial<typeof seen.current>) => {
    look(change);
    const { view, content, draggedFrom } = seen.current;
    const at = choices.findIndex(({ id }) => id === target);
    // A target that is null or not among the choices gives -1. A drag stops further jumps only for
    // the target it began with.
    if (at < 0 || view <= 0 || content <= 0 || draggedFrom === target) return;
    // Centres the card: for index 3 in a view of 350, 3 * 158 - 100 = 374. Index 0 would give
    // -100, which the clamp raises to 0.
    const offset = clamp(at * (CARD + GAP) - (view - CARD) / 2, 0, Math.max(0, content - view));
    scroll.current?.scrollTo({ x: offset, animated: false });
    // Records the new offset at once, so that the fades needn't wait for a scroll event.
    look({ offset });
  };
  return (
    <KeepSwipe>
      <ScrollView
        ref={scroll}
        horizontal
        nestedScrollEnabled
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={32}
        contentContainerStyle={s.strip}
        onLayout={({ nativeEvent }) => jump({ view: nativeEvent.layout.width })}
        onContentSizeChange={(content) => jump({ content })}
        onScrollBeginDrag={() => void (seen.current.draggedFrom = target)}
        onScroll={({ nativeEvent }) => look({ offset: nativeEvent.contentOffset.x })}
      >
        {choices.map((choice) => {
          const isChosen = choice.id === chosen;
          return (
            <Pressable
              key={choice.id}
              accessibilityRole="button"
              {...asChosen(isChosen)}
              onPress={() => onChoose(choice)}
              style={[s.card, isChosen && s.chosen]}
            >
              <CoverThumb uri={choice.cover} title={choice.title} width={32} radius={4} />
              <View style={s.texts}>
                <Text numberOfLines={2} style={s.title}>
                  {choice.title}
                </Text>
                <Text style={s.sub}>{choice.sub}</Text>
              </View>
            </Pressable>
          );
        })}
        {onOther && (
          <Pressable accessibilityRole="button" onPress={onOther} style={[s.card, s.other]}>
            <IconPlus size={18} color={ink3} />
            <Text style={s.sub}>{t.logOther}</Text>
          </Pressable>
        )}
      </ScrollView>
      <ScrollFade side="left" height={FADE} color={sheet} visible={more.left} />
      <ScrollFade side="right" height={FADE} color={sheet} visible={more.right} />
    </KeepSwipe>
  );
}

/**
 * A book card has its border from the start, only transparent, so that choosing it doesn't shift
 * its contents.
 */
const useStyles = themedStyles((c) => ({
  strip: { gap: GAP, paddingVertical: 2 },
  card: {
    width: CARD,
    minHeight: 66,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 9,
    borderWidth: 2,
    borderColor: 'transparent',
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  chosen: { borderColor: c.ink },
  other: {
    justifyContent: 'center',
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.hairline,
    backgroundColor: 'transparent',
  },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 17, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 11.5, lineHeight: 16, color: c.ink3 },
}));
