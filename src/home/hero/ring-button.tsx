/*
 * Draws the round main button of the home tab: the week's shutter, a corner frame and, within it,
 * either the action's title and hint or the text shown while facts are loading. `settled` governs
 * the press, the spoken label and the pulse, while the shared value `shown` fades between the two
 * texts. The caller owns `shown` and has to move it along with `settled`. All sizes follow from
 * the diameter through `ringSizes`.
 */
import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';

import { breath } from '@/ui/breath';
import { PressScale } from '@/ui/press-scale';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useEndless } from '@/ui/use-endless';

import { type Pane } from '../pane/use-pane';
import { FitText } from './fit-text';
import { ringSizes } from './ring-sizes';
import { Shutter } from './shutter';

export interface RingButtonProps {
  ringD: number;
  pane: Pane;
  main: { title: string; hint: string; onPress: () => void };
  /**
   * This text and the lit blades come in separately: the blades follow `weekDone` and
   * `weekTarget`. Null puts `main.hint` in its place.
   */
  weekLine: string | null;
  weekDone: number;
  weekTarget: number;
  /**
   * While this is false, the button can't be pressed, is announced as `preparing`, and its shutter
   * pulses.
   */
  settled: boolean;
  preparing: string;
  /**
   * Drawn behind the shutter, as `ringOver` is drawn in front of it; neither takes part in the
   * pulse.
   */
  ringUnder?: ReactNode;
  ringOver?: ReactNode;
}

const DIM = 0.55;
const DIMS_MS = 900;
/** The ring dims and brightens while the first facts are on their way. */
const waiting = breath(1, DIM, DIMS_MS);
/**
 * Picks up the opacity at the moment the waiting ends, so that the ring doesn't jump. After 450 ms
 * the cosine is 0, `dimmed` is 0.5 and the opacity 1 - 0.5 * 0.45 = 0.775; after 900 ms it is at
 * its lowest, 0.55. This has to keep the same depth and duration as `waiting`.
 */
const brighten = (movedMs: number) => {
  const dimmed = (1 - Math.cos((Math.PI * movedMs) / DIMS_MS)) / 2;
  return {
    animationName: { from: { opacity: 1 - dimmed * (1 - DIM) }, to: { opacity: 1 } },
    animationDuration: 200,
  };
};

/** The main thing to do, inside the week's ring. */
export function RingButton({ shown, ...props }: RingButtonProps & { shown: SharedValue<number> }) {
  const { ringD, main, weekLine, settled, preparing } = props;
  const s = useStyles();
  const pulse = useEndless(!settled, waiting, brighten);
  // Without a week line the hint may wrap, so room is reserved for the two lines that its
  // `numberOfLines` allows.
  const sizes = ringSizes(ringD, weekLine?.split('\n').length ?? 2);
  const { frame, limit, gap } = sizes;
  // The title stands as high as the frame's upper corners, and keeps away from them.
  const title = {
    size: sizes.title,
    minScale: 0.7,
    ratio: 1.4,
    limit: 0.9 * limit,
    style: s.title,
  };
  // Both text layers share this padding, so the title and the waiting text are centred in the same
  // place.
  const content = [s.content, { paddingHorizontal: sizes.inset }];

  // The two opacities add up to 1 at any moment, which makes the change a cross-fade.
  const arriving = useAnimatedStyle(() => ({ opacity: shown.get() }));
  const leaving = useAnimatedStyle(() => ({ opacity: 1 - shown.get() }));
  return (
    <PressScale
      disabled={!settled}
      onPress={main.onPress}
      accessibilityLabel={settled ? [main.title, weekLine ?? main.hint].join(', ') : preparing}
      style={{ width: ringD, height: ringD }}
    >
      {props.ringUnder}
      <Animated.View style={[StyleSheet.absoluteFill, pulse]}>
        <Shutter
          size={ringD}
          pane={props.pane}
          segments={props.weekTarget}
          filled={props.weekDone}
        />
      </Animated.View>
      {props.ringOver}
      <View
        style={{
          position: 'absolute',
          left: Math.round((ringD - frame.width) / 2),
          top: Math.round((ringD - frame.height) / 2),
        }}
      >
        <CornerFrame width={frame.width} />
      </View>
      <Animated.View style={[content, arriving]}>
        <FitText {...title} text={main.title} />
        {weekLine ? (
          <FitText
            text={weekLine}
            size={sizes.hint}
            minScale={0.75}
            ratio={1.3}
            limit={limit}
            wraps={false}
            style={[s.hint, { marginTop: gap }]}
          />
        ) : (
          <Text
            numberOfLines={2}
            style={[
              s.hint,
              {
                marginTop: gap,
                fontSize: sizes.hint,
                lineHeight: Math.round(sizes.hint * 1.3),
              },
            ]}
          >
            {main.hint}
          </Text>
        )}
      </Animated.View>
      <Animated.View aria-hidden={settled} style={[content, leaving]}>
        <FitText {...title} text={preparing} />
      </Animated.View>
    </PressScale>
  );
}

/**
 * The height keeps the view box's 120 to 80, the same proportion as the frame in `ringSizes`. For
 * a ring of 200 the width is 90 and the height 60 in both places, so the frame stays centred.
 */
function CornerFrame({ width }: { width: number }) {
  const { ink } = useColors();
  return (
    <Svg width={width} height={Math.round((width * 80) / 120)} viewBox="0 0 120 80">
      <Path
        d="M3 16V3H16M104 3H117V16M117 64V77H104M16 77H3V64"
        stroke={ink}
        strokeWidth={1.6}
        strokeLinecap="round"
        fill="none"
      />
    </Svg>
  );
}

const useStyles = themedStyles((c) => ({
  content: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  title: { fontFamily: Font.semibold, letterSpacing: 0.4, textAlign: 'center', color: c.ink },
  hint: { fontFamily: Font.regular, textAlign: 'center', color: c.ink3 },
}));
