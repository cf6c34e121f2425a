/*
 * Lets a reader tap or hover over a bar of a chart to see its figure in a small tip. A chart calls
 * `useBarPick` once, spreads `barPressProps` on each bar, and uses `picked` to fade the others and
 * to draw `BarTip` in the chosen one. Keys have to be unique within a chart, since a single number
 * says which bar is picked.
 */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

const TIP_MS = 3000;
const TIP_WIDTH = 220;

interface BarPick {
  picked: number | null;
  tap: (key: number) => void;
  hover: (key: number | null) => void;
}

/** The bar of a chart whose figure is shown. After a tap, the figure disappears by itself. */
export function useBarPick(): BarPick {
  const [picked, setPicked] = useState<number | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Stops a waiting timer when the chart goes away, so it doesn't set state afterwards.
  useEffect(() => () => clearTimeout(timer.current), []);
  const hover = (key: number | null) => {
    // A timer left from an earlier tap would otherwise hide the new figure too soon. Hovering
    // starts none, so its figure stays until the pointer leaves.
    clearTimeout(timer.current);
    setPicked(key);
  };
  const tap = (key: number) => {
    hover(key === picked ? null : key);
    // Has to come after `hover`, which clears the timer. A second tap on the picked bar hides the
    // figure and needs no timer.
    if (key !== picked) timer.current = setTimeout(() => setPicked(null), TIP_MS);
  };
  return { picked, tap, hover };
}

export const barPressProps = ({ tap, hover }: BarPick, key: number) => ({
  onPress: () => tap(key),
  onHoverIn: () => hover(key),
  onHoverOut: () => hover(null),
});

export const barDimmed = ({ picked }: BarPick, key: number): boolean =>
  picked !== null && picked !== key;

type BarAnchor = 'left' | 'center' | 'right';

/** Tips of the outer bars open towards the middle. */
export function barAnchor(at: number, count: number): BarAnchor {
  // With 12 bars, 0 to 3 open to the right, 4 to 7 are centred and 8 to 11 open to the left, so a
  // wide tip doesn't run off the edge.
  if (at < count / 3) return 'left';
  return at >= count - count / 3 ? 'right' : 'center';
}

/** Stands over the bar that it is drawn in. */
export function BarTip({ text, anchor }: { text: string; anchor: BarAnchor }) {
  const s = useStyles();
  return (
    <View style={[s.tip, s[anchor]]}>
      <View style={s.pill}>
        <Text numberOfLines={1} style={s.text}>
          {text}
        </Text>
      </View>
    </View>
  );
}

/**
 * The tip is placed against the bar's own box and is far wider than it. For the centre, it starts
 * at half the bar and moves back by half its width, 110. It takes no pointer events, so it can't
 * block the bars beneath it.
 */
const useStyles = themedStyles((c) => ({
  tip: {
    position: 'absolute',
    bottom: '100%',
    width: TIP_WIDTH,
    marginBottom: 6,
    pointerEvents: 'none',
  },
  left: { left: 0, alignItems: 'flex-start' },
  center: { left: '50%', marginLeft: -TIP_WIDTH / 2, alignItems: 'center' },
  right: { right: 0, alignItems: 'flex-end' },
  pill: {
    maxWidth: TIP_WIDTH,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: Radius.pill,
    backgroundColor: c.ink,
  },
  text: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.onInk },
}));
