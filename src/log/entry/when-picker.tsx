import { DateWheel } from '@/ui/date-wheel';
import { TimeWheel } from '@/ui/time-wheel';

import { atTime } from './log-draft';

interface WhenPickerProps {
  kind: 'date' | 'time';
  when: Date;
  /** The first day that can be chosen; `max` is the last one. */
  min: Date;
  max: Date;
  lang: string;
  onChange: (when: Date) => void;
}

/** A wheel for the day, which keeps the time, or for the time, which keeps the day. */
export function WhenPicker({ kind, when, min, max, lang, onChange }: WhenPickerProps) {
  const time = { h: when.getHours(), m: when.getMinutes() };
  if (kind === 'time')
    return <TimeWheel initial={time} onChange={(h, m) => onChange(atTime(when, { h, m }))} />;
  return (
    <DateWheel
      initial={when}
      min={min}
      max={max}
      lang={lang}
      onChange={(day) => onChange(atTime(day, time))}
    />
  );
}
