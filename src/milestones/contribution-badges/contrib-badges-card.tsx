/*
 * Shows a family's badges as a single line of pictures on a card that can be pressed as a whole.
 * How many fit depends on the width of that line, which is known only after layout, so the card
 * renders first without pictures and again once it has been measured. If there are more badges
 * than places, the last place shows a number instead.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { type ContribBadge } from '@/api/wire/contributions';
import { IconChevronRight } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { BadgeImage } from '../badge-image';
import { contribArtKey } from './rules';

const SIZE = 52;
/**
 * Used for the layout and for counting the places, so the two can't drift apart.
 */
const GAP = 8;

/** As many as fit into one line; the last place tells how many more there are. */
function thumbsFor<T>(list: T[], width: number): { shown: T[]; more: number } {
  // The last picture has no gap after it, so one gap is added to the width before dividing: 300
  // gives 308 / 60, which is 5 places. At least one place is assumed even on a narrower line.
  const slots = Math.max(1, Math.floor((width + GAP) / (SIZE + GAP)));
  // With 5 places, 5 badges are all shown, but 6 become 4 pictures and a count of 2. With a single
  // place and several badges, just the count is left.
  const shown = list.length > slots ? list.slice(0, slots - 1) : list;
  return { shown, more: list.length - shown.length };
}

interface ContribBadgesCardProps {
  /** In the order in which they are shown. */
  list: ContribBadge[];
  onPress: () => void;
}

export function ContribBadgesCard({ list, onPress }: ContribBadgesCardProps) {
  const s = useStyles();
  const { chevron } = useColors();
  const { contribBadges: t } = useStrings();
  const [width, setWidth] = useState(0);
  // Has to stay below the hooks, which must run in the same order on each render.
  if (list.length === 0) return null;
  // A width of 0 means not measured yet. Without this check, the first render would assume one
  // place and flash a count of nearly all badges.
  const { shown, more } = width > 0 ? thumbsFor(list, width) : { shown: [], more: 0 };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${t.cardTitle}, ${t.cardCount(list.length)}`}
      onPress={onPress}
      style={({ pressed }) => [s.card, pressed && s.pressed]}
    >
      <View style={s.head}>
        <Text style={s.title}>{t.cardTitle}</Text>
        <Text style={s.count}>{t.cardCount(list.length)}</Text>
        <IconChevronRight size={16} color={chevron} />
      </View>
      <View style={s.line} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
        {shown.map(({ id, key, tier }) => (
          <BadgeImage key={id} art={contribArtKey(key, tier)} size={SIZE} />
        ))}
        {more > 0 && (
          <View style={s.more} accessible accessibilityLabel={t.moreLabel(more)}>
            <Text style={s.moreText}>{t.more(more)}</Text>
          </View>
        )}
      </View>
    </Pressable>
  );
}

/**
 * The line has a fixed height, so the card doesn't grow when the pictures arrive after measuring.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    gap: 12,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  pressed: { opacity: 0.75 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flex: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  count: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink3 },
  line: { height: SIZE, flexDirection: 'row', gap: GAP },
  more: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.chipSoft,
  },
  moreText: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink2 },
}));
