/*
 * Draws the building blocks of a badge's sheet: a centred head, and cards that hold rows. A row
 * either states something beside a dot or can be pressed to open a book or list. The parts keep no
 * state and take finished texts, so the wording and the choice of rows stay with the caller. A
 * press hands the row's own `BadgeLink` back through `onOpen`, and the caller does the navigation.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { shownTitle } from '@/strings/shown-title';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconChevronRight } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { BadgeImage } from '../badge-image';

interface BadgeHeadProps {
  art: string;
  locked: boolean;
  title: string;
  /** The lines below the title, such as how the badge is earned. Empty ones are left out. */
  lines: string[];
}

/**
 * Each line serves as its own React key, so the lines that are not empty must differ from each
 * other. Of a text, an empty string and another text, two lines are drawn, with no gap for the
 * empty one.
 */
export function BadgeHead({ art, locked, title, lines }: BadgeHeadProps) {
  const s = useStyles();
  return (
    <View style={s.head}>
      <BadgeImage art={art} size={110} locked={locked} />
      <Text accessibilityRole="header" style={s.title}>
        {title}
      </Text>
      {lines.filter(Boolean).map((line) => (
        <Text key={line} style={s.line}>
          {line}
        </Text>
      ))}
    </View>
  );
}

/** A card of rows in a badge's sheet. */
export function SheetCard({ title, children }: { title?: string; children: ReactNode }) {
  // An empty title counts as none, so no blank heading takes up room above the rows.
  const s = useStyles();
  return (
    <View style={s.card}>
      {!!title && <Text style={s.cardTitle}>{title}</Text>}
      {children}
    </View>
  );
}

interface DotRowProps {
  label: string;
  sub: string;
  /**
   * Takes the width that is left and is aligned to the right edge. Left out if empty.
   */
  right?: string;
  /** The badge that the sheet is about. */
  isThis?: boolean;
  /** Not reached yet. */
  isNext?: boolean;
}

/** A row with a dot, such as one step of a series. */
export function DotRow({ label, sub, right, isThis = false, isNext = false }: DotRowProps) {
  const s = useStyles();
  // `track` colours the dot of a step that is not reached yet, and `accent` that of the others.
  const { accent, track } = useColors();
  return (
    <View style={s.row}>
      <View style={[s.dot, { backgroundColor: isNext ? track : accent }]} />
      <Text style={[s.label, isThis && s.strong, isNext && s.muted]}>{label}</Text>
      <Text style={s.meta}>{sub}</Text>
      {!!right && (
        <Text style={[s.meta, s.right, isThis && s.strong, isThis && s.thisOne]}>{right}</Text>
      )}
    </View>
  );
}

/** Where a row of a sheet leads. */
export interface BadgeLink {
  /**
   * Also decides on the picture: only a book's row has a cover.
   */
  route: 'book' | 'list';
  id: string;
  title: string;
  /**
   * Null for a book without a picture. The thumbnail is still drawn then, and gets the title as
   * well.
   */
  cover: string | null;
}

interface LinkRowProps {
  link: BadgeLink;
  meta?: string | null;
  onOpen: (link: BadgeLink) => void;
}

/**
 * The whole row is one button, so its spoken label joins the title and `meta` with a comma.
 * Without `meta` the filter drops it, and no stray comma is left. The title on screen is cut to
 * one line, but the label is not.
 */
export function LinkRow({ link, meta, onOpen }: LinkRowProps) {
  const s = useStyles();
  const { chevron } = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[shownTitle(link), meta].filter(Boolean).join(', ')}
      onPress={() => onOpen(link)}
      style={({ pressed }) => [s.row, pressed && s.pressed]}
    >
      {link.route === 'book' && (
        <CoverThumb uri={link.cover} title={link.title} width={30} radius={4} />
      )}
      <Text numberOfLines={1} style={[s.label, s.fill]}>
        {link.title}
      </Text>
      {!!meta && <Text style={s.meta}>{meta}</Text>}
      <IconChevronRight size={16} color={chevron} />
    </Pressable>
  );
}

/**
 * The components above can use this constant because they call it only when they render, after the
 * module has run. In their style arrays a later entry wins: `thisOne` has to follow `meta` to
 * replace its pale colour, and `strong` has to follow `label` or `meta` to replace the font.
 */
const useStyles = themedStyles((c, shadows) => ({
  head: { alignItems: 'center', gap: 6, paddingTop: 4, paddingBottom: 16 },
  title: {
    marginTop: 8,
    fontFamily: Font.bold,
    fontSize: 20,
    lineHeight: 27,
    color: c.ink,
    textAlign: 'center',
  },
  line: {
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink2,
    textAlign: 'center',
  },
  card: {
    marginBottom: 12,
    paddingVertical: 6,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  cardTitle: {
    paddingHorizontal: 16,
    paddingTop: 8,
    paddingBottom: 2,
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  row: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 16,
    paddingVertical: 7,
  },
  pressed: { backgroundColor: c.line },
  dot: { width: 9, height: 9, borderRadius: 5 },
  label: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  strong: { fontFamily: Font.bold },
  thisOne: { color: c.ink },
  muted: { color: c.ink3 },
  fill: { flex: 1 },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  right: { flex: 1, textAlign: 'right' },
}));
