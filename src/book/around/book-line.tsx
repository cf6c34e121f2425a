/*
 * Lays out one row about a book: the cover, the title with whatever the caller puts beneath it,
 * and an optional chip. BookLine holds the layout that such lists share, and LineText is the small
 * text for its children.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

interface BookLineProps {
  title: string;
  cover?: string | null;
  /**
   * The first line gets no border on top, so that borders stand only between lines.
   */
  first: boolean;
  /** A word at the end of the line, such as "Read". */
  chip?: string | null;
  /** For a book that the catalogue lacks, so nobody can open it. */
  faint?: boolean;
  onPress?: () => void;
  children?: ReactNode;
}

/** A line about another book, on the page of this one. */
export function BookLine({ title, cover, first, chip, faint, onPress, children }: BookLineProps) {
  const s = useStyles();
  return (
    <MaybeButton
      onPress={onPress}
      style={({ pressed }) => [s.row, !first && s.line, faint && s.faint, pressed && s.pressed]}
    >
      <CoverThumb uri={cover ?? null} title={title} width={40} radius={6} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.title}>
          {title}
        </Text>
        {children}
      </View>
      {!!chip && <Text style={s.chip}>{chip}</Text>}
    </MaybeButton>
  );
}

/**
 * Text beyond the given number of lines is cut off, which keeps rows at a similar height.
 */
export function LineText({ text, lines = 1 }: { text: string; lines?: number }) {
  const s = useStyles();
  return (
    <Text numberOfLines={lines} style={s.text}>
      {text}
    </Text>
  );
}

/**
 * The texts take all the room between cover and chip, so a long title is cut short and doesn't
 * push the chip out. On a faint row that is pressed, the later style wins: the opacity is 0.6.
 */
const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  faint: { opacity: 0.5 },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  text: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  chip: {
    paddingVertical: 3,
    paddingHorizontal: 8,
    borderRadius: 7,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.tintInk,
    backgroundColor: c.tint,
  },
}));
