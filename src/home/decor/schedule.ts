import { localDateTime } from '@/lib/day';

/** When something is shown: at the times that fit every given field. */
export interface DecorSchedule {
  /** 0 is January. */
  months?: number[];
  /** First and last day, `YYYY-MM-DD`. */
  from?: string;
  to?: string;
  /** First and last day of every year, `MM-DD`; may run over New Year. */
  days?: [string, string];
  /** `HH:MM`, the end not included; may run over midnight. */
  hours?: [string, string];
}

/** The moment as far as a decor can depend on it: `YYYY-MM-DD HH:MM`. */
export const decorTimeKey = (moment: Date): string => localDateTime(moment).slice(0, 16);

export function scheduleActive(schedule: DecorSchedule | undefined, moment: Date): boolean {
  if (!schedule) return true;
  const { months, from, to, days, hours } = schedule;
  const [date, time] = decorTimeKey(moment).split(' ') as [string, string];
  const day = date.slice(5);
  return (
    (!months || months.includes(moment.getMonth())) &&
    (!from || date >= from) &&
    (!to || date <= to) &&
    (!days ||
      (days[0] <= days[1] ? days[0] <= day && day <= days[1] : day >= days[0] || day <= days[1])) &&
    (!hours ||
      (hours[0] <= hours[1]
        ? hours[0] <= time && time < hours[1]
        : time >= hours[0] || time < hours[1]))
  );
}

const HOUR = /^([01]\d|2[0-3]):([0-5]\d)$/;

/** The next moment at which a clock shows `text`; null if that is no time of day. */
function nextTime(text: string, moment: Date): Date | null {
  const [, hour, minute] = HOUR.exec(text) ?? [];
  if (!hour) return null;
  const on = (daysAhead: number) =>
    new Date(
      moment.getFullYear(),
      moment.getMonth(),
      moment.getDate() + daysAhead,
      ...[Number(hour), Number(minute)],
    );
  const today = on(0);
  return today > moment ? today : on(1);
}

/** Milliseconds until one of the schedules may begin or end; null if none ever does. */
export function msToNextChange(schedules: DecorSchedule[], moment: Date): number | null {
  const changes = schedules.flatMap(({ months, from, to, days, hours = [] }) => [
    ...hours,
    ...(months || from || to || days ? ['00:00'] : []),
  ]);
  const waits = changes.flatMap((time) => {
    const next = nextTime(time, moment);
    return next ? [next.getTime() - moment.getTime()] : [];
  });
  return waits.length > 0 ? Math.min(...waits) : null;
}
