/*
 * Draws a book's progress as a track and turns touches on it into page numbers. The page itself
 * belongs to the parent: a touch calls onPage, and the thumb moves once the new page comes back as
 * a prop. The measured width is the one state kept here, and it serves both to read touches and to
 * place the thumb. While a finger is down, the track holds on to the touch and reports this
 * through onHold.
 */
import { useState } from 'react';
import { type GestureResponderEvent, View } from 'react-native';

import { clamp } from '@/lib/clamp';
import { useKeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

const THUMB = 24;

interface PageTrackProps {
  pages: number | null;
  last: number | null;
  page: number | null;
  onPage: (page: number) => void;
  /** Called with true while a finger is on the track: the sheet around it must not scroll then. */
  onHold: (held: boolean) => void;
}

/** Shows how far the child is in the book, and lets the user set the page by dragging. */
export function PageTrack({ pages, last, page, onPage, onHold }: PageTrackProps) {
  const s = useStyles();
  const { school: t } = useStrings().planPage;
  // Stays 0 until the first layout; touches before that are ignored, as they would divide by zero.
  const [width, setWidth] = useState(0);
  // Hooks must run in the same order on each render, so this one has to stay above the early
  // return.
  const keep = useKeepSwipe({});
  // Without a page count there is no scale to draw on, so the last page appears as text, or
  // nothing at all.
  if (!pages) return last === null ? null : <Text style={s.alone}>{t.lastPage(last)}</Text>;

  // A share from 0 to 1: null counts as 0, and a page beyond the end stops at 1, so that the bars
  // stay inside the track.
  const part = (of: number | null) => Math.min(1, (of ?? 0) / pages);
  const before = part(last);
  // While no page is entered, the thumb rests at the last page noted.
  const now = page === null ? before : part(page);
  // Not above 0 when the field is empty or the page was set back; the label is left out then. From
  // page 40 to 60 it is 20.
  const gained = (page ?? 0) - (last ?? 0);
  const touch = ({ nativeEvent }: GestureResponderEvent) => {
    // On a track 300 wide, a touch at 150 in a book of 120 pages gives 60. The result is often a
    // fraction and is not rounded here.
    if (width > 0) onPage((clamp(nativeEvent.locationX, 0, width) / width) * pages);
  };
  const percent = (of: number) => `${of * 100}%` as const;
  return (
    <View>
      <View
        {...keep}
        accessibilityRole="adjustable"
        accessibilityLabel={t.pageLabel}
        aria-valuemin={0}
        aria-valuemax={pages}
        aria-valuenow={page ?? last ?? 0}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        onStartShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        onResponderGrant={(event) => {
          // Release and termination both report false; if either did not, the sheet could stay
          // locked after the touch. The grant also sets the page, so a tap works without a drag.
          onHold(true);
          touch(event);
        }}
        onResponderMove={touch}
        onResponderRelease={() => onHold(false)}
        onResponderTerminate={() => onHold(false)}
        style={s.touch}
      >
        <View style={s.track}>
          <View style={[s.before, { width: percent(before) }]} />
          {now > before && (
            <View style={[s.gained, { left: percent(before), width: percent(now - before) }]} />
          )}
        </View>
        <View style={[s.thumb, { left: now * width - THUMB / 2 }]} />
      </View>
      <View style={s.labels}>
        <Text style={s.label}>{last === null ? t.firstPage : t.lastPage(last)}</Text>
        {gained > 0 && <Text style={s.gainedLabel}>{t.gained(gained)}</Text>}
        <Text style={s.label}>{t.totalPages(pages)}</Text>
      </View>
    </View>
  );
}

/**
 * The bar and the thumb take no pointer events: locationX is relative to the view that was
 * touched, so a touch landing on the thumb would otherwise be measured from the thumb's edge.
 */
const useStyles = themedStyles((c) => ({
  alone: {
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
  },
  touch: { height: 40, justifyContent: 'center' },
  track: {
    height: 8,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.track,
    pointerEvents: 'none',
  },
  before: { height: '100%', backgroundColor: c.inkFaint },
  gained: { position: 'absolute', top: 0, bottom: 0, backgroundColor: c.accent },
  thumb: {
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderWidth: 3,
    borderColor: c.surface,
    borderRadius: THUMB / 2,
    backgroundColor: c.accent,
    pointerEvents: 'none',
  },
  labels: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
  label: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  gainedLabel: { fontFamily: Font.semibold, fontSize: 12.5, lineHeight: 18, color: c.accentText },
}));
