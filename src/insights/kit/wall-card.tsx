/*
 * Lays out a picture of a reading period for sharing: who read, the period, the main figures, a
 * grid of book covers and a footer. The grid is sized from the card's width and the number of
 * books shown, so the columns fit whatever the count. Books beyond the limit are only counted in a
 * line below the grid. What is hidden is settled by the props: null for a name or age, and a
 * switch that replaces covers with drawn blocks.
 */
import { View } from 'react-native';

import { SHARE_TONE } from '@/constants/share-colors';
import { strings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { ShareBookBlock } from '@/ui/share/book-block';
import { CardText } from '@/ui/share/card-text';
import { ShareHexBackdrop } from '@/ui/share/hex-backdrop';
import { CARD_DESIGN_WIDTH } from '@/ui/share/share-card';
import { ShareFooter } from '@/ui/share/share-footer';
import { ShareWho, shownWho, whoToneOf } from '@/ui/share/share-who';
import { COVER_ASPECT, fixedLightStyles, Font, WHITE } from '@/ui/theme';

import { type CoverBook } from '../figures/days';

const TONE = SHARE_TONE.blue;
const SIDE = 24;
/**
 * Full at four rows, since counts above eight get five columns.
 */
const MOST = 20;

/** Few covers are large, many stand close together. */
function gridOf(count: number) {
  // The counts 4, 7 and 8 are tested before the range up to 6, or 4 would get three columns and
  // leave one cover alone in a second row. So 3, 5 and 6 get three columns, 7 becomes 4 + 3, and 9
  // or more get five.
  if (count <= 2) return { columns: 2, gap: 13, radius: 8 };
  if (count === 4 || count === 7 || count === 8) return { columns: 4, gap: 8, radius: 5 };
  return count <= 6 ? { columns: 3, gap: 11, radius: 7 } : { columns: 5, gap: 8, radius: 5 };
}

function coverGrid(cardWidth: number, count: number) {
  const { columns, gap, radius } = gridOf(count);
  // Rounded down so that a row never exceeds its space. For a card of 360 and 3 books, (360 - 48 -
  // 22) / 3 = 96.67 becomes 96; with 97 the row would need 313 of the 312 points and the last
  // cover would wrap.
  const width = Math.floor((cardWidth - 2 * SIDE - gap * (columns - 1)) / columns);
  return { gap, radius, width, height: Math.round(width / COVER_ASPECT) };
}

interface ShareWallCardProps {
  width: number;
  uiLang: string;
  /** Name and age are null when the user hides them. */
  name: string | null;
  age: string | null;
  photo: string | null;
  period: string;
  kicker: string;
  /**
   * Printed as given; it is not derived from `books` here.
   */
  count: number;
  unit: string;
  /**
   * Drawn in this order up to the limit. `book_id` is the React key, so it must not repeat.
   */
  books: CoverBook[];
  showCovers: boolean;
  /**
   * The first entry gets a line of its own and the others share the second, so the order matters.
   * `key` is not read here.
   */
  stats: { key: string; value: number | string; label: string }[];
  url: string;
}

/** A wall of the books that were read in a week or a month. */
export function ShareWallCard(props: ShareWallCardProps) {
  const { width, uiLang, name, age, photo, period, books, showCovers, url } = props;
  // Scales the backdrop and its centre only; font sizes and margins stay fixed.
  const k = width / CARD_DESIGN_WIDTH;
  // Both switches are on because a hidden name or age already arrives as null. If no text results,
  // the empty wrapper still holds the left side and the period stays at the right.
  const who = shownWho(uiLang, { name, age, avatar: photo }, { name: true, age: true });
  const shown = books.slice(0, MOST);
  // Uses the shown books, not all: 25 books are laid out as 20, and the line below speaks of the
  // other 5.
  const grid = coverGrid(width, shown.length);
  return (
    <View style={styles.card}>
      <ShareHexBackdrop color={TONE.bg} k={k} cx={width / 2} cy={Math.round(270 * k)} />
      <View style={styles.head}>
        <View style={styles.shrinks}>
          {!!who.text && <ShareWho {...who} tone={whoToneOf(TONE)} />}
        </View>
        <CardText
          numberOfLines={1}
          style={[styles.period, { letterSpacing: uiLang === 'en' ? 1.2 : 0.2 }]}
        >
          {period}
        </CardText>
      </View>
      <Figures {...props} />
      {shown.length > 0 && (
        <View style={[styles.grid, { gap: grid.gap }]}>
          {shown.map(({ book_id, title, cover_url }) => (
            <View
              key={book_id}
              style={[
                styles.cover,
                { width: grid.width, height: grid.height, borderRadius: grid.radius },
              ]}
            >
              {showCovers ? (
                <CoverThumb uri={cover_url} title={title} width={grid.width} radius={grid.radius} />
              ) : (
                <ShareBookBlock id={book_id} radius={grid.radius} />
              )}
            </View>
          ))}
        </View>
      )}
      {books.length > MOST && (
        <CardText style={styles.more}>
          {strings(uiLang).weekShare.moreBooks(books.length - MOST)}
        </CardText>
      )}
      <View style={styles.space} />
      <ShareFooter uiLang={uiLang} url={url} tone={TONE} />
    </View>
  );
}

type FiguresProps = Pick<ShareWallCardProps, 'kicker' | 'count' | 'unit' | 'stats'>;

function Figures({ kicker, count, unit, stats }: FiguresProps) {
  // Three stats such as "12 days", "3 new" and "40 pages" give "12 days" above "3 new · 40 pages".
  // With no stats `first` is undefined, which the length check below keeps from being drawn.
  const [first, ...others] = stats.map(({ value, label }) => `${value} ${label}`);
  return (
    <View style={styles.figures}>
      <View style={styles.left}>
        <CardText style={styles.kicker}>{kicker}</CardText>
        <View style={styles.count}>
          <CardText style={styles.number}>{count}</CardText>
          <CardText style={styles.unit}>{unit}</CardText>
        </View>
      </View>
      {stats.length > 0 && (
        <View style={styles.stats}>
          <CardText style={styles.stat}>{first}</CardText>
          {others.length > 0 && <CardText style={styles.stat}>{others.join(' · ')}</CardText>}
        </View>
      )}
    </View>
  );
}

/**
 * Spread first in the text styles, so that a font family named after it wins. The tone is used in
 * reverse here: `bg` colours the text and `ink` the card.
 */
const text = { color: TONE.bg, fontFamily: Font.medium } as const;

/**
 * `minHeight` keeps the head 54 high even when nothing is told of the child, so the figures below
 * don't move up.
 */
const styles = fixedLightStyles(() => ({
  card: { overflow: 'hidden', backgroundColor: TONE.ink },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    minHeight: 54,
    marginTop: 26,
    marginHorizontal: SIDE,
  },
  shrinks: { flexShrink: 1 },
  period: {
    ...text,
    flexShrink: 0,
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 17,
    opacity: 0.74,
  },
  figures: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'space-between',
    gap: 12,
    marginTop: 24,
    marginHorizontal: SIDE,
  },
  left: { gap: 8 },
  kicker: { ...text, fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, opacity: 0.74 },
  count: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  number: { ...text, fontFamily: Font.bold, fontSize: 56, lineHeight: 58, letterSpacing: -1.6 },
  unit: { ...text, fontFamily: Font.bold, fontSize: 22, lineHeight: 30 },
  stats: { flexShrink: 1, alignItems: 'flex-end', gap: 3, marginBottom: 5 },
  stat: { ...text, fontSize: 13, lineHeight: 18, opacity: 0.8, textAlign: 'right' },
  grid: { flexDirection: 'row', flexWrap: 'wrap', marginTop: 22, marginHorizontal: SIDE },
  cover: { backgroundColor: WHITE, boxShadow: '0px 6px 8px rgba(0,0,0,0.3)' },
  more: {
    ...text,
    marginTop: 10,
    marginHorizontal: SIDE,
    fontSize: 12,
    lineHeight: 17,
    opacity: 0.74,
    textAlign: 'right',
  },
  space: { height: 22 },
}));
