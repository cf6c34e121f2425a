/*
 * Lets the user set the reading times per week and the minutes per session. Each step goes
 * straight to `onChange` as a partial change of the goals, and the new value comes back through
 * `goals`. `PaceView` also offers last week's real number when it is far from the goal.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { type Goals } from '@/store/goals';
import { Card } from '@/ui/card';
import { StepperRow } from '@/ui/stepper-row';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * Limits both the stepper and the hint, so the hint cannot offer a value that the stepper refuses.
 */
const MOST_TIMES = 70;

interface PaceViewProps {
  goals: Goals;
  /**
   * Null counts as zero, and zero gives no hint.
   */
  lastWeek: number | null;
  onChange: (change: Partial<Goals>) => void;
}

/** Lets the user set how often and how long to read, in the plan for reading together. */
export function PaceView({ goals, lastWeek, onChange }: PaceViewProps) {
  const s = useStyles();
  const { planPage: t } = useStrings();
  const [hintUsed, setHintUsed] = useState(false);
  const actual = Math.min(MOST_TIMES, lastWeek ?? 0);
  // With a goal of 7, a last week of 8 gives no hint but 9 does. A last week of 80 is offered as
  // 70.
  const hints = !hintUsed && actual > 0 && Math.abs(actual - goals.times_per_week) >= 2;
  return (
    <Card style={s.card}>
      <StepperRow
        typeable
        label={t.timesLabel}
        value={goals.times_per_week}
        min={1}
        max={MOST_TIMES}
        format={t.timesVal}
        onChange={(times_per_week) => onChange({ times_per_week })}
      />
      {hints && (
        <View style={s.hint}>
          <Text style={s.hintText}>{t.paceActual}</Text>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t.paceUseA11y(actual)}
            hitSlop={8}
            onPress={() => {
              // Keeps the hint away while this page stays mounted, even if the stepper then moves
              // off the number again.
              setHintUsed(true);
              onChange({ times_per_week: actual });
            }}
          >
            <Text style={s.pill}>{t.timesVal(actual)}</Text>
          </Pressable>
        </View>
      )}
      <MinutesRow goals={goals} onChange={onChange} />
    </Card>
  );
}

/**
 * The page for a solo plan, which has no times per week.
 */
export const MinutesView = (props: Omit<PaceViewProps, 'lastWeek'>) => (
  <Card>
    <MinutesRow {...props} />
  </Card>
);

function MinutesRow({ goals, onChange }: Omit<PaceViewProps, 'lastWeek'>) {
  const { planPage: t } = useStrings();
  return (
    <StepperRow
      typeable
      label={t.minutesLabel}
      value={goals.minutes_per_session}
      min={5}
      max={120}
      step={5}
      format={t.minutesVal}
      onChange={(minutes_per_session) => onChange({ minutes_per_session })}
    />
  );
}

/**
 * The negative margin brings the hint closer to its stepper: 18 - 8 = 10.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 18 },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: -8 },
  hintText: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  pill: {
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.tint,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.tintInk,
  },
}));
