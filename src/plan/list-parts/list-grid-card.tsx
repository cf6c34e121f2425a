/*
 * Draws a list as a card for grids and strips: a wall of covers with marks laid over its corners,
 * then title and details, then an optional row for the caller's own control. The caller sets the
 * width, and the wall's width is derived from it. Heights are mostly fixed, so that neighbouring
 * cards line up whatever their texts are. Followers appear as small round photos, with the initial
 * in place of a photo that isn't there.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { avatarSource } from '@/api/images';
import { unbroken } from '@/lib/unbroken';
import { asChosen } from '@/platform/as-chosen';
import { usePhoto } from '@/platform/photo-source';
import { type ListSummary } from '@/store/book-lists';
import { Image } from '@/ui/image';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { blackA, Font, Radius, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { ListWall } from './list-wall';

/**
 * Used for the card's padding and for the width of the wall, which must agree: a card of 148
 * leaves 148 - 2 * 8 = 132 for the covers.
 */
const PAD = 8;
/**
 * Taken off the padding of a selected card, so that border and padding together stay the same: 1.5
 * + 6.5 = 8. Otherwise the content would move when the card is selected.
 */
const OUTLINE = 1.5;
const WALL_HEIGHT = 100;
const DOT = 18;

interface ListGridFollower {
  name: string;
  photo: string | null;
}

interface ListGridCardProps {
  list: Pick<ListSummary, 'covers' | 'title'>;
  /**
   * The outer width, with padding and border included.
   */
  width: number;
  meta: string;
  /** A row of its own below the texts; `null` keeps that row free, so that cards stay alike. */
  slot?: ReactNode;
  badge?: string;
  followers?: readonly ListGridFollower[];
  /**
   * Leave it out where cards can't be chosen. `false` means a card that can be chosen but isn't.
   */
  selected?: boolean;
  onPress: () => void;
  onLongPress?: () => void;
}

export function ListGridCard(props: ListGridCardProps) {
  // The default hides whether `selected` was given, so the spread below looks at `props.selected`
  // again and marks the card as a choice if it was.
  const { list, width, meta, slot, badge, followers = [], selected = false } = props;
  const s = useStyles();
  const c = useColors();
  // The slot lies outside the `Pressable`, so tapping a control in it doesn't also trigger the
  // card's `onPress`.
  return (
    <View style={[s.card, { width }, selected && s.selected]}>
      <Pressable
        accessibilityRole="button"
        {...(props.selected !== undefined && asChosen(selected))}
        onPress={props.onPress}
        onLongPress={props.onLongPress}
      >
        <View>
          <ListWall
            covers={list.covers}
            title={list.title}
            width={width - 2 * PAD}
            height={WALL_HEIGHT}
          />
          {selected && (
            <View style={s.tick}>
              <MIcon name="check" size={15} color={c.onAccent} />
            </View>
          )}
          {badge && (
            <View style={s.badge}>
              <Text numberOfLines={1} style={s.badgeText}>
                {badge}
              </Text>
            </View>
          )}
          {followers.length > 0 && <Followers followers={followers} />}
        </View>
        <Text numberOfLines={2} style={s.title}>
          {list.title}
        </Text>
        <Text numberOfLines={2} style={s.meta}>
          {unbroken(meta)}
        </Text>
      </Pressable>
      {slot !== undefined && <View style={s.slot}>{slot}</View>}
    </View>
  );
}

/**
 * Shows two dots at most, and no number for further followers. The second dot slides 6 under or
 * over the first, so the pair is 18 + 12 = 30 wide.
 */
function Followers({ followers }: { followers: readonly ListGridFollower[] }) {
  const s = useStyles();
  return (
    <View style={s.followers}>
      <View style={s.dots}>
        {followers.slice(0, 2).map((follower, no) => (
          <View key={no} style={no > 0 && s.overlap}>
            <Dot {...follower} />
          </View>
        ))}
      </View>
      <Text style={s.following}>{useStrings().lanes.inFollow}</Text>
    </View>
  );
}

function Dot({ name, photo }: ListGridFollower) {
  const s = useStyles();
  const source = usePhoto(avatarSource(photo));
  // Just `null` leads to the initial. An undefined source still takes the image branch, where the
  // accent background of `dot` shows until there is a picture.
  if (source !== null) {
    return (
      <Image
        source={source}
        recyclingKey={source?.uri}
        contentFit="cover"
        cachePolicy="memory-disk"
        style={s.dot}
      />
    );
  }
  // Spreading splits the name by code points, so a first character such as an emoji isn't cut in
  // half, as `name[0]` would do. An empty name gives an empty dot.
  return (
    <View style={[s.dot, s.initial]}>
      <Text style={s.letter}>{[...name][0]}</Text>
    </View>
  );
}

/**
 * The title's height of 36 is two lines of 18, kept even for a short title, so that the details
 * below start at the same height on all cards. `selected` must come after `card` in the style
 * array to replace its padding.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    padding: PAD,
    paddingBottom: 10,
    borderRadius: 16,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  selected: {
    padding: PAD - OUTLINE,
    paddingBottom: 10 - OUTLINE,
    borderWidth: OUTLINE,
    borderColor: c.accent,
  },
  tick: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: WHITE,
    borderRadius: 12,
    backgroundColor: c.accent,
  },
  badge: {
    position: 'absolute',
    top: 6,
    left: 6,
    maxWidth: '80%',
    height: 20,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: Radius.pill,
    backgroundColor: blackA(0.62),
  },
  badgeText: { fontFamily: Font.medium, fontSize: 11, lineHeight: 15, color: WHITE },
  followers: {
    position: 'absolute',
    right: 6,
    bottom: 6,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    padding: 2,
    paddingRight: 8,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  dots: { flexDirection: 'row' },
  overlap: { marginLeft: -6 },
  dot: { width: DOT, height: DOT, borderRadius: DOT / 2, backgroundColor: c.accent },
  initial: { alignItems: 'center', justifyContent: 'center' },
  letter: { fontFamily: Font.semibold, fontSize: 10, lineHeight: 14, color: c.onAccent },
  following: { fontFamily: Font.semibold, fontSize: 11, lineHeight: 15, color: c.tintInk },
  title: {
    height: 36,
    marginTop: 8,
    fontFamily: Font.semibold,
    fontSize: 13.5,
    lineHeight: 18,
    color: c.ink,
  },
  meta: { marginTop: 2, fontFamily: Font.regular, fontSize: 11.5, lineHeight: 16, color: c.ink3 },
  /** At the bottom of the card, so that the slots of neighbouring cards are on one line. */
  slot: {
    height: 36,
    marginTop: 'auto',
    paddingTop: 8,
    flexDirection: 'row',
    alignItems: 'center',
  },
}));
