/*
 * Shows a book's known levels on a card and opens the help sheet for them. The levels and their
 * sources are worked out anew on each render from the props; the card's own state is just what the
 * help shows. One level sits in the card's head, two or more go into a grid, and without a level
 * there is no card. The grid shrinks its values step by step: each text reports its height after
 * layout, and one that is too tall lowers the size for all.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { type ReadingLevel } from '@/api/books';
import { type BookInsight } from '@/lib/insight';
import { levelingStrings, type LevelTopic } from '@/strings/reading-levels';
import { Card } from '@/ui/card';
import { IconHelp } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { type LevelCell, levelCells, levelSources } from './level-cells';
import { LevelHelpSheet } from './level-help-sheet';

interface LevelingCardProps {
  leveling: BookInsight['leveling'];
  levels: ReadingLevel[];
  /**
   * Picks the language for the card's texts and for the explanations in the help sheet.
   */
  lang: string;
}

/** Every level that is known of the book, whoever gave it. */
export function LevelingCard({ leveling, levels, lang }: LevelingCardProps) {
  const s = useStyles();
  const c = useColors();
  const t = levelingStrings(lang);
  // Null means closed, `{ topic: null }` open at the overview, and `{ topic }` open at that level.
  // The wrapping object is needed because a null topic already has a meaning of its own.
  const [help, setHelp] = useState<{ topic: LevelTopic | null } | null>(null);
  const cells = levelCells(leveling, levels, t);
  const sources = levelSources(leveling, levels, t);
  // Two names are enough to tell the cases apart: none, exactly one, or several.
  const [only, another] = cells;
  // Has to stay below the hooks, so that their order is the same whether or not there are levels.
  if (!only) return null;
  // Also serves as the sheet's `onTopic`: going back passes null, which leaves the sheet open at
  // the overview.
  const explain = (topic: LevelTopic | null) => setHelp({ topic });
  return (
    <Card style={s.card}>
      <View style={s.head}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.helpTitle}
          hitSlop={8}
          onPress={() => explain(null)}
          style={s.titled}
        >
          <Text style={s.title}>{t.title}</Text>
          <IconHelp size={15} color={c.ink3} />
        </Pressable>
        {!another && (
          <Pressable
            accessibilityRole="button"
            onPress={() => explain(only.topic)}
            style={s.single}
          >
            <Text numberOfLines={1} style={[s.label, s.shrinks]}>
              {only.label}
            </Text>
            <Text style={s.singleValue}>{only.value}</Text>
          </Pressable>
        )}
      </View>
      {another && (
        <LevelGrid
          key={cells.map(({ value }) => value).join()}
          items={cells}
          wrap={cells.length > 4}
          onOpen={explain}
        />
      )}
      {!!sources && (
        <Text numberOfLines={1} style={s.source}>
          {t.sourceLabel + sources}
        </Text>
      )}
      <LevelHelpSheet
        t={t}
        cells={cells}
        visible={help !== null}
        topic={help?.topic ?? null}
        onTopic={explain}
        onClose={() => setHelp(null)}
      />
    </Card>
  );
}

const LARGEST = 18;
/**
 * Shrinking ends here, even if a value still takes two lines.
 */
const SMALLEST = 11;

interface LevelGridProps {
  items: LevelCell[];
  /** Draws three levels in a row instead of all. */
  wrap: boolean;
  onOpen: (topic: LevelTopic) => void;
}

/** Draws all values in one size: the largest in which the longest of them stays on one line. */
function LevelGrid({ items, wrap, onOpen }: LevelGridProps) {
  const s = useStyles();
  // One size for the whole grid. The card keys the grid by its values, so changed values start
  // again from the largest size.
  const [size, setSize] = useState(LARGEST);
  return (
    <View style={[s.grid, wrap && s.wrapped]}>
      {items.map(({ topic, label, value }, at) => (
        <Pressable
          key={at}
          accessibilityRole="button"
          onPress={() => onOpen(topic)}
          style={[s.cell, wrap && s.third]}
        >
          <Text
            // A new text always reports its layout. The old one would report nothing if it still
            // took two lines in the smaller size.
            key={size}
            style={[s.value, { fontSize: size, lineHeight: LARGEST + 7 }]}
            onLayout={({ nativeEvent: { layout } }) => {
              // The line height stays 25 at every font size, so one line measures about 25 and two
              // about 50; 26 lies between them with room for rounding.
              const isTooLong = layout.height > LARGEST + 8;
              // Several values may report in the same pass, but the size must drop by one step.
              // The first report turns 18 into 17; the next still has `size` 18, sees 17 and
              // changes nothing. At 11 the result equals the old state, so no further round
              // follows.
              if (isTooLong) setSize((now) => (now === size ? Math.max(SMALLEST, now - 1) : now));
            }}
          >
            {value}
          </Text>
          <Text style={s.label}>{label}</Text>
        </Pressable>
      ))}
    </View>
  );
}

/**
 * `third` doesn't grow, so one or two levels in the last row keep the width of the columns above.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 12 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  titled: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 5 },
  title: { flexShrink: 1, fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  single: { maxWidth: '60%', flexDirection: 'row', alignItems: 'baseline', gap: 6 },
  shrinks: { flexShrink: 1 },
  singleValue: { fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: c.accentText },
  grid: { flexDirection: 'row' },
  wrapped: { flexWrap: 'wrap', rowGap: 14 },
  cell: { flex: 1, gap: 2, paddingRight: 8 },
  third: { flexGrow: 0, flexShrink: 0, flexBasis: '33.33%' },
  value: { fontFamily: Font.bold, color: c.accentText },
  label: { fontFamily: Font.regular, fontSize: 11.5, lineHeight: 16, color: c.ink3 },
  source: { fontFamily: Font.regular, fontSize: 11.5, lineHeight: 16, color: c.ink3 },
}));
