import { addDays, localDate, mondayOf } from '@/lib/day';

/** Both `from` and `to` belong to the period. */
export interface Period {
  from: string;
  to: string;
}

export const STATEMENT_PRESETS = [
  'week',
  'month',
  'lastMonth',
  'winter',
  'summer',
  'custom',
] as const;
export type StatementPreset = (typeof STATEMENT_PRESETS)[number];

const earlier = (a: string, b: string) => (a < b ? a : b);

/**
 * The days that a preset stands for. None go beyond today. If a school break is still to come this
 * year, last year's is meant.
 */
export function presetRange(preset: StatementPreset, today = localDate()): Period {
  const monthStart = `${today.slice(0, 7)}-01`;
  const yearOf = (start: string) => Number(today.slice(0, 4)) - (today.slice(5) >= start ? 0 : 1);
  switch (preset) {
    case 'week':
      return { from: mondayOf(today), to: today };
    case 'lastMonth': {
      const to = addDays(monthStart, -1);
      return { from: `${to.slice(0, 7)}-01`, to };
    }
    case 'winter': {
      const year = yearOf('01-10');
      return { from: `${year}-01-10`, to: earlier(addDays(`${year}-03-01`, -1), today) };
    }
    case 'summer': {
      const year = yearOf('07-01');
      return { from: `${year}-07-01`, to: earlier(`${year}-08-31`, today) };
    }
    default:
      return { from: monthStart, to: today };
  }
}

export const dotted = (day: string): string => day.replaceAll('-', '.');

export function rangeLabel(from: string, to: string): string {
  const end = from.slice(0, 4) === to.slice(0, 4) ? to.slice(5) : to;
  return `${dotted(from)} – ${dotted(end)}`;
}
