/*
 * Draws a book's cover as a button, with up to two small tags on its upper corners: one for a book
 * read for the first time, one for how often it was read. The caller decides which tags apply by
 * passing fresh or count.
 */
import { Pressable, View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { openRoute } from '@/ui/open-route';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type CoverBook } from '../figures/days';

interface CoverProps {
  book: CoverBook;
  width: number;
  /** Read for the first time. */
  fresh?: boolean;
  /**
   * Leave it out for no tag. Zero has the same effect.
   */
  count?: number;
}

/** The cover of a book in the month's report. A tap opens the book's page. */
export function Cover({ book: { book_id, title, cover_url }, width, fresh, count }: CoverProps) {
  const s = useStyles();
  const { monthReport, analytics } = useStrings();
  // The same words serve the tag and the spoken label, which skips whatever is missing.
  const times = count ? analytics.timesN(count) : null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[title, times, fresh && monthReport.cardNew].filter(Boolean).join(' ')}
      onPress={() => openRoute(`/book/${book_id}`)}
    >
      <CoverThumb uri={cover_url} title={title} width={width} radius={7} />
      {fresh && (
        <View style={[s.tag, s.new]}>
          <Text style={s.newText}>{monthReport.cardNew}</Text>
        </View>
      )}
      {times && (
        <View style={[s.tag, s.count]}>
          <Text style={s.countText}>{times}</Text>
        </View>
      )}
    </Pressable>
  );
}

/**
 * The tags stick out a little beyond the cover. They hang on opposite sides, so a book can carry
 * both.
 */
const useStyles = themedStyles((c) => ({
  tag: {
    position: 'absolute',
    top: -5,
    paddingHorizontal: 6,
    borderRadius: Radius.pill,
  },
  new: { left: -4, backgroundColor: c.accent },
  newText: { fontFamily: Font.bold, fontSize: 10, lineHeight: 16, color: c.onAccent },
  count: { right: -5, backgroundColor: c.ink },
  countText: { fontFamily: Font.bold, fontSize: 11, lineHeight: 17, color: c.onInk },
}));
