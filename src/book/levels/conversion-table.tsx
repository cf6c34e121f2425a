/*
 * Draws the reading-level systems side by side in a table that scrolls sideways, with a fade at
 * each edge behind which more columns wait. Layout, content size and scroll events each deliver
 * one measurement; these gather in a ref, and state changes just when a fade has to appear or go.
 * Pressing a column head hands its topic to the caller, which decides how to explain it.
 */
import { useRef, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';

import { LEVEL_CONVERSION, LEVEL_CONVERSION_COLUMNS } from '@/constants/reading-levels';
import { type LevelingStrings, type LevelTopic } from '@/strings/reading-levels';
import { IconHelp } from '@/ui/icons';
import { ScrollFade } from '@/ui/scroll-fade';
import { KeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

/**
 * The head and the body rows share this width, so the first column lines up.
 */
const GRADE_WIDTH = 76;
/**
 * Each row lays itself out on its own, so head and cells must take their widths from here to stay
 * aligned. Columns without an entry get 70.
 */
const widthOf = (column: (typeof LEVEL_CONVERSION_COLUMNS)[number]) =>
  ({ band: 140, grl: 112, interest: 112 })[column as string] ?? 70;

/**
 * An edge this close counts as reached, so a fraction of a point doesn't keep a fade on. With a
 * width of 320 and a content of 800, the right fade goes at offset 476, since 476 + 320 is no
 * longer below 796.
 */
const TOLERANCE = 4;

interface ConversionTableProps {
  /**
   * The column `interest` arrives here as `ar_interest_level`; the other columns pass their own
   * name.
   */
  t: LevelingStrings;
  onTopic: (topic: LevelTopic) => void;
}

/** Compares the systems of reading levels. Wider than the sheet, the table scrolls sideways. */
export function ConversionTable({ t, onTopic }: ConversionTableProps) {
  const s = useStyles();
  const c = useColors();
  // A ref, since a new measurement alone needs no render.
  const seen = useRef({ offset: 0, width: 0, content: 0 });
  const [more, setMore] = useState({ left: false, right: true });
  const look = (change: Partial<typeof seen.current>) => {
    const { offset, width, content } = Object.assign(seen.current, change);
    const next = { left: offset > TOLERANCE, right: offset + width < content - TOLERANCE };
    // Returning the old object lets React skip the render, which matters because scrolling calls
    // this many times.
    setMore((was) => (was.left === next.left && was.right === next.right ? was : next));
  };
  return (
    <KeepSwipe style={s.frame}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={32}
        onLayout={({ nativeEvent }) => look({ width: nativeEvent.layout.width })}
        onContentSizeChange={(content) => look({ content })}
        onScroll={({ nativeEvent }) => look({ offset: nativeEvent.contentOffset.x })}
      >
        <View>
          <View style={[s.row, s.head]}>
            <Text style={[s.headText, { width: GRADE_WIDTH }]}>{t.conversionHeaders[0]}</Text>
            {LEVEL_CONVERSION_COLUMNS.map((column, at) => (
              <Pressable
                key={column}
                accessibilityRole="button"
                onPress={() => onTopic(column === 'interest' ? 'ar_interest_level' : column)}
                style={[s.column, { width: widthOf(column) }]}
              >
                <Text numberOfLines={2} style={[s.headText, s.shrinks]}>
                  {t.conversionHeaders[at + 1]}
                </Text>
                <IconHelp size={11} color={c.ink3} />
              </Pressable>
            ))}
          </View>
          {LEVEL_CONVERSION.map((cells, grade) => (
            <View key={grade} style={[s.row, grade > 0 && s.line]}>
              <Text style={[s.grade, { width: GRADE_WIDTH }]}>{t.grades[grade]}</Text>
              {cells.map((text, at) => (
                <Text key={at} style={[s.cell, { width: widthOf(LEVEL_CONVERSION_COLUMNS[at]!) }]}>
                  {text}
                </Text>
              ))}
            </View>
          ))}
        </View>
      </ScrollView>
      <ScrollFade side="left" color={c.surface} height={32} visible={more.left} />
      <ScrollFade side="right" color={c.surface} height={32} visible={more.right} />
    </KeepSwipe>
  );
}

/**
 * `head` must follow `row` in the style array for its greater height to win.
 */
const useStyles = themedStyles((c) => ({
  frame: {
    marginBottom: 14,
    borderRadius: Radius.inner,
    overflow: 'hidden',
    backgroundColor: c.surface,
  },
  row: {
    minHeight: 38,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 12,
  },
  head: { minHeight: 44, backgroundColor: c.chipSoft },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  column: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 3 },
  headText: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 16, color: c.ink2 },
  shrinks: { flexShrink: 1 },
  grade: { fontFamily: Font.semibold, fontSize: 12.5, lineHeight: 17, color: c.ink },
  cell: {
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 17,
    fontVariant: ['tabular-nums'],
    color: c.ink2,
  },
}));
