/*
 * Lets a time be chosen on two wheels, one for hours and one for minutes. Each wheel sets its own
 * state, and an effect then reports both numbers together to the caller.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';

import { useLatest } from '@/lib/use-latest';

import { Text } from './text';
import { Font, themedStyles, WHITE } from './theme';
import { useStrings } from './use-strings';
import { WHEEL_HEIGHT, WheelBand, WheelColumn } from './wheel-column';

/**
 * Labels start at "00", so a row's index is also its hour or minute.
 */
const twoDigits = (count: number) =>
  Array.from({ length: count }, (_, at) => String(at).padStart(2, '0'));
const HOURS = twoDigits(24);
const MINUTES = twoDigits(60);

/**
 * Keeps a value on the wheel: of 24 rows, 24 becomes 23 and -1 becomes 0.
 */
const limit = (value: number, count: number) => Math.min(Math.max(value, 0), count - 1);
const any = () => true;

interface TimeWheelProps {
  /** The time that is chosen at first. Later changes of this property have no effect. */
  initial: { h: number; m: number };
  onChange: (h: number, m: number) => void;
  dark?: boolean;
}

export function TimeWheel({ initial, onChange, dark = false }: TimeWheelProps) {
  const s = useStyles();
  const t = useStrings().dateWheel;
  const [h, setHour] = useState(limit(initial.h, 24));
  const [m, setMinute] = useState(limit(initial.m, 60));
  const latest = useLatest(onChange);
  // Also runs after the first render, so a caller that starts with 24:60 is told 23 and 59 before
  // anything is turned. Going through `latest` keeps a new `onChange` function from causing
  // another report.
  useEffect(() => latest.current(h, m), [h, m, latest]);
  const column = { enabled: any, flex: 1, dark };
  return (
    <View style={s.wheel}>
      <WheelBand dark={dark} />
      <WheelColumn name={t.hours} labels={HOURS} index={h} onIndex={setHour} {...column} />
      <Text style={[s.colon, dark && { color: WHITE }]}>:</Text>
      <WheelColumn name={t.minutes} labels={MINUTES} index={m} onIndex={setMinute} {...column} />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  wheel: { flexDirection: 'row' },
  colon: {
    width: 16,
    lineHeight: WHEEL_HEIGHT,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 19,
    color: c.ink,
  },
}));
