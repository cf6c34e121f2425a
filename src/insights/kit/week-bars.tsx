/*
 * Draws one bar per week, scaled to the largest value, and shows a tip over the picked one.
 * Picking and dimming come from the shared helpers in `bar-pick`.
 */
import { Pressable, View } from 'react-native';

import { themedStyles } from '@/ui/theme';

import { barAnchor, barDimmed, barPressProps, BarTip, useBarPick } from './bar-pick';

const TALLEST = 44;
const SHORTEST = 6;

interface WeekBarsProps {
  /** This week comes last. */
  values: (number | null)[];
  /**
   * Without this function no bar can be pressed.
   */
  tip?: (at: number, value: number) => string;
}

export function WeekBars({ values, tip }: WeekBarsProps) {
  const s = useStyles();
  const pick = useBarPick();
  // At least 1, so that weeks of nothing but 0 or null don't divide by zero.
  const scale = Math.max(1, ...values.map((value) => value ?? 0));
  return (
    <View style={s.bars}>
      {values.map((value, at) => {
        // A 0 still gets a tip; only null has none.
        const text = value !== null && tip ? tip(at, value) : null;
        // With a scale of 8, a value of 2 gives 11, while 0 and null are lifted to 6 to stay
        // visible.
        const height = Math.max(SHORTEST, ((value ?? 0) / scale) * TALLEST);
        const isPicked = pick.picked === at;
        return (
          <Pressable
            key={at}
            accessibilityRole="button"
            accessibilityLabel={text ?? undefined}
            aria-hidden={text === null}
            disabled={text === null}
            {...barPressProps(pick, at)}
            style={[s.week, isPicked && s.raised]}
          >
            <View
              style={[
                s.bar,
                at === values.length - 1 && s.thisWeek,
                value === null && s.empty,
                barDimmed(pick, at) && s.dimmed,
                { height },
              ]}
            >
              {isPicked && text && <BarTip text={text} anchor={barAnchor(at, values.length)} />}
            </View>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * `empty` is applied after `thisWeek`, so a last week without a value looks empty.
 */
const useStyles = themedStyles((c) => ({
  bars: { flexDirection: 'row', gap: 6, height: TALLEST },
  week: { flex: 1, justifyContent: 'flex-end' },
  raised: { zIndex: 1 },
  bar: { borderRadius: 4, backgroundColor: c.ability1 },
  thisWeek: { backgroundColor: c.accent },
  empty: { backgroundColor: c.track },
  dimmed: { opacity: 0.4 },
}));
