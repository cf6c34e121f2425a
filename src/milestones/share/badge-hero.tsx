/*
 * Draws the upper part of a badge card: an optional line about who earned the badges, their
 * pictures as a honeycomb, then title and text. `honeycomb` turns a count and a width into a
 * picture size, cell positions and a total height, and `BadgeHero` places the pictures and the
 * backdrop by them. Sizes are written for a card of `CARD_DESIGN_WIDTH` and multiplied by `k`.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { CardText } from '@/ui/share/card-text';
import { ShareHexBackdrop } from '@/ui/share/hex-backdrop';
import { CARD_DESIGN_WIDTH } from '@/ui/share/share-card';
import { fixedLightStyles, Font } from '@/ui/theme';

import { BadgeImage } from '../badge-image';
import { type CardTone } from '../badge-tones';

/** How many badges lie in each row, and how large they are on a card of the design's width. */
const HERO_LAYOUTS = [
  { rows: [1], size: 214 },
  { rows: [2], size: 164 },
  { rows: [2, 1], size: 146 },
  { rows: [1, 2, 1], size: 118 },
  { rows: [3, 2], size: 118 },
  { rows: [3, 2, 1], size: 118 },
  { rows: [2, 3, 2], size: 118 },
];
/**
 * A layout is found by count minus one, so the entries must stay in order and the rows of each
 * must add up to its place: the fifth is 3 + 2.
 */
export const MOST_ON_CARD = HERO_LAYOUTS.length;
const SIDE = 24;
const WHO_HEIGHT = 32;

/** Badges side by side like the cells of a honeycomb, each row half a cell off. */
export function honeycomb(count: number, width: number) {
  const k = width / CARD_DESIGN_WIDTH;
  // Counts outside the table are clamped: 0 takes the layout for one badge, 9 the one for seven.
  const { rows, size: base } = HERO_LAYOUTS[Math.min(Math.max(count, 1), MOST_ON_CARD) - 1];
  const size = Math.round(base * k);
  // At `k` = 1 and size 118, neighbours are about 110 apart and rows about 88, so the picture
  // boxes of two rows overlap.
  const across = 0.89 * size + 5 * k;
  const down = 0.718 * size + 3.5 * k;
  // The cells lie inside the hero's padding, so the centre is measured without both sides.
  const middle = (width - 2 * SIDE * k) / 2;
  // Each row is centred on its own: two badges sit half a step left and right of the middle, one
  // sits on it. Rows that differ by one badge therefore interlock.
  const cells = rows.flatMap((inRow, row) =>
    Array.from({ length: inRow }, (_, at) => ({
      left: Math.round(middle + (at - (inRow - 1) / 2) * across - size / 2),
      top: Math.round(row * down),
    })),
  );
  return { size, cells, height: Math.round(size + (rows.length - 1) * down) };
}

/**
 * No picture may come twice in `arts`, because its name is the React key.
 */
interface BadgeHeroProps {
  /** The names of the badges' pictures, the newest first. */
  arts: string[];
  tone: CardTone;
  /** Who earned them. */
  who?: ReactNode;
  title: string;
  line: string;
  width: number;
  uiLang: string;
}

/** The upper part of every badge's card. */
export function BadgeHero({ arts, tone, who, title, line, width, uiLang }: BadgeHeroProps) {
  const k = width / CARD_DESIGN_WIDTH;
  const { size, cells, height } = honeycomb(arts.length, width);
  const room = arts.length > 2 ? 16 : arts.length === 2 ? 34 : 28;
  const above = ((who ? 0 : 8) + room) * k;
  const isEnglish = uiLang === 'en';
  // The long style comes last in the list and so overrides the English size.
  const isLong = title.length > (isEnglish ? 18 : 10);
  // The backdrop's centre adds up padding, `who` row, upper margin and half the honeycomb; a
  // change to one of these in the layout must be made there too.
  return (
    <View
      style={[
        styles.hero,
        { width, backgroundColor: tone.ink, padding: SIDE * k, paddingBottom: 18 * k },
      ]}
    >
      <ShareHexBackdrop
        color={tone.bg}
        k={k}
        cx={width / 2}
        cy={SIDE * k + (who ? WHO_HEIGHT * k : 0) + above + height / 2}
      />
      {who && <View style={[styles.who, { minHeight: WHO_HEIGHT * k }]}>{who}</View>}
      <View style={{ alignSelf: 'stretch', height, marginTop: above }}>
        {arts.slice(0, cells.length).map((art, at) => (
          <BadgeImage
            key={art}
            art={art}
            size={size}
            drop={Math.max(4, Math.round(0.035 * size))}
            style={[styles.cell, cells[at]]}
          />
        ))}
      </View>
      <CardText
        style={[
          styles.title,
          isEnglish && styles.titleEn,
          isLong && styles.titleLong,
          { marginTop: 18 * k, color: tone.bg },
        ]}
      >
        {title}
      </CardText>
      {!!line && <CardText style={[styles.line, { color: tone.bg }]}>{line}</CardText>}
    </View>
  );
}

const styles = fixedLightStyles(() => ({
  hero: { alignItems: 'center', overflow: 'hidden' },
  who: { alignItems: 'center', justifyContent: 'center' },
  cell: { position: 'absolute' },
  title: {
    fontFamily: Font.bold,
    fontSize: 30,
    lineHeight: 38,
    letterSpacing: 0.3,
    textAlign: 'center',
  },
  titleEn: { fontSize: 26, lineHeight: 33, letterSpacing: 0 },
  titleLong: { fontSize: 24, lineHeight: 31 },
  line: {
    marginTop: 6,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 21,
    textAlign: 'center',
    opacity: 0.74,
  },
}));
