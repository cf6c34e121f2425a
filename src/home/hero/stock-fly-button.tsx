import { Pressable, StyleSheet, View } from 'react-native';
import Animated, {
  Extrapolation,
  interpolate,
  interpolateColor,
  type SharedValue,
  useAnimatedStyle,
} from 'react-native-reanimated';

import { IconArchiveBox } from '@/ui/icons';
import { AnimatedText } from '@/ui/text';
import { TextProbe, widthTo } from '@/ui/text-probe';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { HERO_PILL_H } from './geometry';

/** The pill's height in the search row. */
export const STOCK_DOCK_H = 40;

const SIDE = 15;
const ICON = 16;
const GAP = 6;
export const AROUND_LABEL = 2 * SIDE + ICON + GAP;

export const stockHeroWidth = (short: number, rest: number): number => AROUND_LABEL + short + rest;
export const stockDockWidth = (short: number): number => AROUND_LABEL + short;

/** Where the pill stands in the tab's page. */
export interface StockPlace {
  top: number;
  right: number;
}

interface StockFlyButtonProps {
  /** The book pane: 0 at rest, 1 open. */
  progress: SharedValue<number>;
  from: StockPlace;
  to: StockPlace;
  /** The label in two pieces. In the search row only the first one is left. */
  shortLabel: string;
  restLabel: string;
  shortW: number;
  restW: number;
  /** Called again if a browser translates the label, which changes its width. */
  onShortW: (width: number) => void;
  onRestW: (width: number) => void;
  /** 1 while the search box takes the pill's place. */
  collapse: SharedValue<number>;
  collapsed: boolean;
  onPress: () => void;
}

/** Goes from `a` to `b` while `at` goes from `start` to `end`; `a` before that, `b` after it. */
function between(at: number, [start, end]: [number, number], a: number, b: number): number {
  'worklet';
  return interpolate(at, [start, end], [a, b], Extrapolation.CLAMP);
}

/** Offers to stock the shelf; flies from the first page into the search row as the books come up. */
export function StockFlyButton(props: StockFlyButtonProps) {
  const { progress, from, to, shortLabel, restLabel, shortW, restW, collapse, collapsed } = props;
  const s = useStyles();
  const c = useColors();

  const flying = useAnimatedStyle(() => {
    const at = progress.get();
    const side = between(collapse.get(), [0.3, 1], SIDE, 0);
    return {
      top: interpolate(at, [0, 1], [from.top, to.top]),
      right: interpolate(at, [0, 1], [from.right, to.right]),
      height: between(at, [0, 1], HERO_PILL_H, STOCK_DOCK_H),
      // Not `paddingHorizontal`: in browsers, a 0 that was once set in this way would stay.
      paddingLeft: side,
      paddingRight: side,
      opacity: between(collapse.get(), [0.75, 1], 1, 0),
      backgroundColor: interpolateColor(at, [0.35, 1], [c.surface, c.accent]),
    };
  });
  const shade = useAnimatedStyle(() => ({ opacity: between(progress.get(), [0, 0.6], 1, 0) }));
  const iconCell = useAnimatedStyle(() => ({
    width: between(collapse.get(), [0.15, 0.6], ICON, 0),
    marginRight: between(collapse.get(), [0.15, 0.6], GAP, 0),
    transform: [{ scale: between(collapse.get(), [0, 0.45], 1, 0) }],
  }));
  const restIcon = useAnimatedStyle(() => ({ opacity: between(progress.get(), [0.35, 1], 1, 0) }));
  const dockIcon = useAnimatedStyle(() => ({ opacity: between(progress.get(), [0.35, 1], 0, 1) }));
  const short = useAnimatedStyle(() => ({
    width: between(collapse.get(), [0.1, 0.8], shortW, 0),
  }));
  const rest = useAnimatedStyle(() => ({
    width: between(progress.get(), [0.15, 0.85], restW, 0),
    opacity: between(progress.get(), [0.15, 0.6], 1, 0),
  }));
  const colour = useAnimatedStyle(() => ({
    color: interpolateColor(progress.get(), [0.35, 1], [c.ink, c.onAccent]),
  }));

  return (
    <Animated.View
      aria-hidden={collapsed}
      style={[s.pill, flying, { pointerEvents: collapsed ? 'none' : 'auto' }]}
    >
      <Animated.View style={[s.shade, shade]} />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={shortLabel + restLabel}
        disabled={collapsed}
        hitSlop={6}
        onPress={props.onPress}
        style={s.row}
      >
        <Animated.View style={[s.icon, iconCell]}>
          <Animated.View style={[s.layer, restIcon]}>
            <IconArchiveBox size={ICON} strokeWidth={1.9} color={c.accentText} />
          </Animated.View>
          <Animated.View style={[s.layer, dockIcon]}>
            <IconArchiveBox size={ICON} strokeWidth={1.9} color={c.onAccent} />
          </Animated.View>
        </Animated.View>
        <Animated.View style={[s.clip, short]}>
          <View style={s.line}>
            <AnimatedText onLayout={widthTo(props.onShortW)} style={[s.label, colour]}>
              {shortLabel}
            </AnimatedText>
          </View>
        </Animated.View>
        <Animated.View style={[s.clip, rest]}>
          <View style={s.line}>
            <AnimatedText onLayout={widthTo(props.onRestW)} style={[s.label, colour]}>
              {restLabel}
            </AnimatedText>
          </View>
        </Animated.View>
      </Pressable>
    </Animated.View>
  );
}

/** Measures one piece of the pill's label. */
export function StockLabelProbe(props: { text: string; onWidth: (width: number) => void }) {
  const s = useStyles();
  return <TextProbe key={props.text} style={s.label} {...props} />;
}

const useStyles = themedStyles((_, shadows) => ({
  pill: { position: 'absolute', borderRadius: Radius.pill },
  shade: { ...StyleSheet.absoluteFill, borderRadius: Radius.pill, ...shadows.card },
  row: { height: '100%', flexDirection: 'row', alignItems: 'center', overflow: 'hidden' },
  icon: { height: ICON },
  layer: { position: 'absolute', left: 0, top: 0 },
  clip: { overflow: 'hidden' },
  /** Has room for any text, so that its own width can be measured. */
  line: { width: 1000, alignItems: 'flex-start' },
  label: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20 },
}));
