import { useEffect, useState } from 'react';
import { View } from 'react-native';

import { useLatest } from '@/lib/use-latest';
import { strings } from '@/strings';

import { WheelBand, WheelColumn } from './wheel-column';

/** The month counts from 0, as in a `Date`. */
interface Day {
  year: number;
  month: number;
  day: number;
}

const dayOf = (date: Date): Day => ({
  year: date.getFullYear(),
  month: date.getMonth(),
  day: date.getDate(),
});
const keyOf = ({ year, month, day }: Day) => year * 10_000 + month * 100 + day;
const daysIn = (year: number, month: number) => new Date(year, month + 1, 0).getDate();
const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, at) => from + at);

/** The day itself, or the nearest one that exists in its month and lies within the bounds. */
function within(min: Day, max: Day, { year, month, day }: Day): Day {
  const real = { year, month, day: Math.min(day, daysIn(year, month)) };
  if (keyOf(real) < keyOf(min)) return min;
  return keyOf(real) > keyOf(max) ? max : real;
}

/** Whether a month of that year has a day between the bounds. */
const isOpen = (min: Day, max: Day, year: number, month: number) =>
  !(year === min.year && month < min.month) && !(year === max.year && month > max.month);

const yearsAgo = (years: number): Date => {
  const date = new Date();
  date.setFullYear(date.getFullYear() - years);
  return date;
};

export const defaultBirthday = () => yearsAgo(3);
export const minBirthday = () => yearsAgo(18);

interface DateWheelProps {
  /** The day that is chosen at first. Later changes of this property have no effect. */
  initial: Date;
  min: Date;
  max: Date;
  lang: string;
  /** Gets noon of the chosen day: in another time zone, midnight could fall on another day. */
  onChange: (date: Date) => void;
  dark?: boolean;
}

export function DateWheel({ initial, min, max, lang, onChange, dark = false }: DateWheelProps) {
  const t = strings(lang).dateWheel;
  const [first, last] = [dayOf(min), dayOf(max)];
  const [chosen, setChosen] = useState(() => within(first, last, dayOf(initial)));
  const { year, month, day } = chosen;

  const allowsMonth = (of: number) => isOpen(first, last, year, of);
  const allowsDay = (of: number) => {
    const key = keyOf({ year, month, day: of });
    return key >= keyOf(first) && key <= keyOf(last);
  };

  const result = within(first, last, chosen);
  const latest = useLatest(onChange);
  useEffect(() => {
    latest.current(new Date(result.year, result.month, result.day, 12));
  }, [result.year, result.month, result.day, latest]);

  const years = range(first.year, last.year);
  const days = range(1, daysIn(year, month));
  return (
    <View style={{ flexDirection: 'row' }}>
      <WheelBand dark={dark} />
      <WheelColumn
        name={t.years}
        labels={years.map(t.year)}
        index={year - first.year}
        onIndex={(at) => setChosen((was) => within(first, last, { ...was, year: years[at] }))}
        enabled={() => true}
        flex={1.3}
        dark={dark}
      />
      <WheelColumn
        name={t.months}
        labels={range(1, 12).map(t.month)}
        index={month}
        onIndex={(at) =>
          setChosen((was) => {
            const next = { ...was, month: at };
            // A month without any allowed day doesn't stay: the wheel turns on to another.
            return isOpen(first, last, was.year, at) ? within(first, last, next) : next;
          })
        }
        enabled={allowsMonth}
        flex={1}
        dark={dark}
      />
      <WheelColumn
        name={t.days}
        labels={days.map(t.day)}
        index={day - 1}
        onIndex={(at) => setChosen((was) => ({ ...was, day: at + 1 }))}
        enabled={(at) => allowsDay(at + 1)}
        flex={1}
        dark={dark}
      />
    </View>
  );
}
