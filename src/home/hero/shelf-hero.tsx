/*
 * Lays out the hero of the home tab from a ready `HeroGeometry`: the greeting, the ring button and
 * up to two pills, stacked or, on a wide page, with the greeting left and the pills right of the
 * ring. Pill widths are estimated from their labels before drawing, to decide whether they need
 * tighter padding. One shared value, driven by `settled`, fades in the pills and the ring's text
 * together. The second pill's place goes to an empty, measurable slot whenever a stock button
 * needs it.
 */
import { type ReactNode, type Ref, useEffect } from 'react';
import { Pressable, useWindowDimensions, View } from 'react-native';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { lineWidth } from '@/ui/capsule/fit-one-line';
import { boldSizeToFit } from '@/ui/fit-text';
import { IconCheckCircle, IconInbox, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, Space, themedStyles, useColors } from '@/ui/theme';
import { TouchThrough } from '@/ui/touch-through';
import { UnseenHeading } from '@/ui/unseen-heading';
import { useStrings } from '@/ui/use-strings';

import { HERO_HEADER_H, HERO_PILL_H, type HeroGeometry } from './geometry';
import { RingButton, type RingButtonProps } from './ring-button';
import { AROUND_LABEL } from './stock-fly-button';

const LABEL_SIZE = 14;
/**
 * On a wide page the pills stand below each other in a column as high as the header: 44 + 12 + 44
 * = 100. A larger gap would no longer fit there.
 */
const PILL_GAP = 12;
/**
 * Used both as a style and in the sum below, so the padding that is drawn and the one that is
 * reckoned with stay equal.
 */
const TIGHT = { gap: 4, paddingHorizontal: 9 };
/**
 * What a tight pill needs besides its label: 2 * 9 of padding, 16 for the icon and a gap of 4,
 * together 38.
 */
const AROUND_TIGHT_LABEL = 2 * TIGHT.paddingHorizontal + 16 + TIGHT.gap;

/**
 * An estimate from the label's text at full size and normal padding; a missing pill takes no
 * width.
 */
const pillWidth = (pill: { label: string } | null) =>
  pill ? AROUND_LABEL + lineWidth(pill.label, LABEL_SIZE) : 0;

export interface ShelfHeroProps extends Omit<RingButtonProps, 'ringD'> {
  geometry: HeroGeometry;
  dateLine: string;
  greeting: string;
  subline: string;
  /**
   * Null leaves the pill out, and the other one is then centred alone.
   */
  left: { icon: 'plus' | 'check'; label: string; onPress: () => void } | null;
  extra: { label: string; onPress: () => void } | null;
  /** The width kept free for the stock button, which flies from here to the search row, or 0. */
  stockSlotWidth: number;
  /**
   * Points to an empty view that is kept from being collapsed, so that Android has a native view
   * to measure even though nothing is drawn in it.
   */
  stockSlotRef: Ref<View>;
  onStockSlotLayout: () => void;
}

/** The first thing a parent sees: the day, how the week goes, and what to do now. */
export function ShelfHero(props: ShelfHeroProps) {
  const { geometry, settled, left, extra } = props;
  // These places count from the top of the page, but the ring and the pills are positioned within
  // the hero, which itself begins at `top`. That is why `top` is subtracted from both below.
  const { isWide, headerTop: top, pillsTop, ringD, ringOrigin } = geometry;
  // Measured from the middle of the page: half the ring plus a margin. It pads the header on its
  // right and the pills on their left, so that neither runs under the ring.
  const besideRing = ringD / 2 + Space.page;
  const { stockSlotWidth, stockSlotRef, onStockSlotLayout } = props;
  const { width: window } = useWindowDimensions();
  // A stock slot takes precedence over `extra`, as it does in the rendering below; a width of 0
  // falls through to the pill. On a page of 1280 with a ring of 272, each pill then has 640 - 136
  // = 504, less two margins.
  const widths = [pillWidth(left), stockSlotWidth || pillWidth(extra)] as const;
  /** The room for each pill beside the ring. */
  const room = isWide ? window / 2 - besideRing - Space.page : Infinity;
  // Pills that don't fit get less padding, and beside the ring also smaller labels.
  const isTight =
    Math.max(...widths) > room ||
    (!isWide && widths[0] + PILL_GAP + widths[1] > window - 2 * Space.page);
  const s = useStyles();
  const { accentText } = useColors();
  const { tabs } = useStrings();
  // If the facts are already settled on mounting, the content is there at once and doesn't fade
  // in.
  const shown = useSharedValue(settled ? 1 : 0);
  useEffect(() => {
    // Only the way in is animated. When the facts become unsettled again, the content disappears
    // at once, in the same step that turns off touches on the pills.
    shown.set(settled ? withTiming(1, { duration: 260 }) : 0);
  }, [settled, shown]);
  // The ring button reads the same `shown`, so its title and the pills can't drift apart.
  const arriving = useAnimatedStyle(() => ({ opacity: shown.get() }));

  return (
    <View
      pointerEvents="box-none"
      style={[s.hero, { top, height: Math.max(0, pillsTop + HERO_PILL_H - top) }]}
    >
      {/* A greeting would name no page in the browser's history, and soon be out of date there. */}
      <UnseenHeading text={tabs.shelf} />
      <View style={[s.header, isWide && { marginRight: '50%', paddingRight: besideRing }]}>
        <Text style={s.date}>{props.dateLine}</Text>
        <Text accessibilityRole="header" numberOfLines={1} style={s.greeting}>
          {props.greeting}
        </Text>
        <Text numberOfLines={1} style={s.subline}>
          {props.subline}
        </Text>
      </View>
      <View pointerEvents="box-none" style={[s.ring, { top: ringOrigin.y - top }]}>
        <RingButton {...props} ringD={ringD} shown={shown} />
      </View>
      <TouchThrough
        off={!settled}
        style={[
          s.pills,
          { top: pillsTop - top },
          isWide && [s.column, { paddingLeft: besideRing }],
          arriving,
        ]}
      >
        {left && (
          <Pill label={left.label} room={room} isTight={isTight} onPress={left.onPress}>
            {left.icon === 'plus' ? (
              <IconPlus size={16} strokeWidth={2.2} color={accentText} />
            ) : (
              <IconCheckCircle size={16} strokeWidth={2} color={accentText} />
            )}
          </Pill>
        )}
        {stockSlotWidth > 0 ? (
          <View
            ref={stockSlotRef}
            collapsable={false}
            onLayout={onStockSlotLayout}
            style={{ width: stockSlotWidth, height: HERO_PILL_H }}
          />
        ) : (
          extra && (
            <Pill label={extra.label} room={room} isTight={isTight} onPress={extra.onPress}>
              <IconInbox size={16} strokeWidth={2} color={accentText} />
            </Pill>
          )
        )}
      </TouchThrough>
    </View>
  );
}

interface PillProps {
  label: string;
  /**
   * Infinity unless the pills stand beside the ring, so stacked pills put no limit on the label's
   * size here.
   */
  room: number;
  isTight: boolean;
  onPress: () => void;
  children: ReactNode;
}

function Pill({ label, room, isTight, onPress, children }: PillProps) {
  const s = useStyles();
  // The label is fitted to what is left after the tight padding, since a pill wider than its room
  // is drawn tight as well. With a room of 200, the label gets 162.
  const fontSize = boldSizeToFit(label, room - AROUND_TIGHT_LABEL, LABEL_SIZE, 0.8);
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={[s.pill, isTight && s.tight]}>
      {children}
      <Text numberOfLines={1} style={[s.pillLabel, { fontSize }]}>
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * The order in which the styles are combined matters: `column` has to follow `pills` to replace
 * its left edge, height and direction, and `tight` has to follow `pill` to replace its gap and
 * padding.
 */
const useStyles = themedStyles((c, shadows) => ({
  hero: { position: 'absolute', left: 0, right: 0 },
  header: {
    height: HERO_HEADER_H,
    paddingHorizontal: Space.page,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  date: {
    marginBottom: 8,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    letterSpacing: 0.5,
    color: c.ink3,
  },
  greeting: {
    fontFamily: Font.bold,
    fontSize: 28,
    lineHeight: 40,
    letterSpacing: -0.3,
    color: c.ink,
  },
  subline: {
    marginTop: 8,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
  },
  ring: { position: 'absolute', left: 0, right: 0, alignItems: 'center' },
  pills: {
    position: 'absolute',
    left: 0,
    right: 0,
    height: HERO_PILL_H,
    paddingHorizontal: Space.page,
    flexDirection: 'row',
    justifyContent: 'center',
    gap: PILL_GAP,
  },
  column: { left: '50%', height: HERO_HEADER_H, flexDirection: 'column', alignItems: 'center' },
  pill: {
    flexShrink: 1,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: HERO_PILL_H,
    paddingHorizontal: 15,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  tight: TIGHT,
  pillLabel: {
    flexShrink: 1,
    fontFamily: Font.semibold,
    lineHeight: 20,
    color: c.ink,
  },
}));
