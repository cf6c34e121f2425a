/*
 * Draws the pieces of a badge wall: cells with a picture and texts, headed sections that lay the
 * cells out in a grid, and a card for a wall that is still empty. `BadgeSection` puts
 * `SectionHead` above its card, and the head can also be used alone. Nothing here knows how badges
 * are earned; the caller passes finished texts, the locked flag and the progress, and learns of a
 * press through `onPress`.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { FitText } from '@/ui/fit-text';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

import { BadgeImage } from '../badge-image';
import { ProgressBar } from './progress-bar';

interface BadgeCellProps {
  /** The name of its picture. */
  art: string;
  title: string;
  /**
   * Null, undefined and an empty string all leave the line out, on screen and in the spoken label.
   */
  sub?: string | null;
  /**
   * Dims the title and is passed on to the picture. It does not block the press, so a locked badge
   * can still be opened.
   */
  locked?: boolean;
  /** 0 to 1, for a badge on its way. */
  progress?: number | null;
  onPress: () => void;
}

/** One badge of a wall, four in a row. */
export function BadgeCell({ art, title, sub, locked, progress, onPress }: BadgeCellProps) {
  // The check for the bar below is against null, not for truth: a progress of 0 still shows an
  // empty bar, while null or undefined shows none. The bar is not part of the spoken label, so
  // what it tells should also be said in `sub`.
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[title, sub].filter(Boolean).join(', ')}
      onPress={onPress}
      style={({ pressed }) => [s.cell, pressed && s.pressed]}
    >
      <BadgeImage art={art} size={56} locked={locked} />
      <Text numberOfLines={2} style={[s.title, locked && s.dim]}>
        {title}
      </Text>
      {!!sub && (
        <FitText size={11} least={0.85} style={s.sub}>
          {sub}
        </FitText>
      )}
      {progress != null && <ProgressBar progress={progress} style={s.bar} />}
    </Pressable>
  );
}

interface BadgeSectionProps {
  title: string;
  /** Said at the right end of the heading. */
  right?: string | null;
  /**
   * The cells go straight into the grid, since their width is a share of the grid's width. A
   * wrapper around them would change what that share refers to.
   */
  children: ReactNode;
}

export function BadgeSection({ title, right, children }: BadgeSectionProps) {
  const s = useStyles();
  return (
    <View>
      <SectionHead title={title} right={right} />
      <View style={[s.card, s.grid]}>{children}</View>
    </View>
  );
}

/**
 * The title may shrink, so a long one makes room for the text at the right.
 */
export function SectionHead({ title, right }: Omit<BadgeSectionProps, 'children'>) {
  const s = useStyles();
  return (
    <View style={s.head}>
      <Text accessibilityRole="header" style={s.heading}>
        {title}
      </Text>
      {!!right && <Text style={s.right}>{right}</Text>}
    </View>
  );
}

/** Stands where the first badge will be. */
export function NoBadgeYet({ art, text }: { art: string; text: string }) {
  const s = useStyles();
  return (
    <View style={[s.card, s.empty]}>
      <BadgeImage art={art} size={70} locked />
      <Text style={s.emptyText}>{text}</Text>
    </View>
  );
}

/**
 * Four cells of 25% fill a row exactly, so `grid` sets only a row gap; a column gap would push the
 * fourth cell to the next row. `paddingVertical` takes precedence over `padding`, which gives 16
 * above and below and 6 at the sides. `sub` has no font size because `FitText` is given it as a
 * prop.
 */
const useStyles = themedStyles((c, shadows) => ({
  head: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 12,
    marginBottom: 10,
    paddingHorizontal: 4,
  },
  heading: { flexShrink: 1, fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: c.ink },
  right: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.ink3 },
  card: { borderRadius: Radius.card, backgroundColor: c.surface, ...shadows.card },
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 16, paddingVertical: 16, padding: 6 },
  cell: { width: '25%', alignItems: 'center', borderRadius: Radius.inner },
  pressed: { opacity: 0.6 },
  title: {
    marginTop: 7,
    // In browsers, the ellipsis of a centred line sticks out, and would be cut off without this room.
    marginHorizontal: -3,
    paddingHorizontal: 6,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    color: c.ink,
    textAlign: 'center',
  },
  dim: { color: c.ink3 },
  sub: {
    alignSelf: 'stretch',
    marginTop: 2,
    fontFamily: Font.regular,
    lineHeight: 15,
    color: c.ink3,
    textAlign: 'center',
  },
  bar: { width: 52, marginTop: 5 },
  empty: { alignItems: 'center', gap: 14, paddingVertical: 34, paddingHorizontal: 28 },
  emptyText: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
    textAlign: 'center',
  },
}));
