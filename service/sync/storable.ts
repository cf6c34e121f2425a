import { TABLES as PHONE_TABLES } from '@/store/schema';

import { type Values } from '../core/rows';

const isEmpty = (value: unknown) => value === undefined || value === null;

/**
 * By table: the columns that phones can't store empty, and whether a phone fills in a value by
 * itself.
 */
const NEEDED = Object.fromEntries(
  Object.entries(PHONE_TABLES).map(([tab, columns]) => [
    tab,
    Object.entries(columns)
      .filter(([, type]) => type.includes('NOT NULL'))
      // A reading without its time is dated by the phone.
      .map(([name, type]) => ({ name, fillsIn: type.includes('DEFAULT') || name === 'read_at' })),
  ]),
);

/** Leaves out empty values that phones couldn't store. These columns then count as not sent. */
export function withoutGaps(tab: string, values: Values): Values {
  const gaps = NEEDED[tab]!.filter(({ name }) => name in values && isEmpty(values[name]));
  if (gaps.length === 0) return values;
  const names = new Set(gaps.map(({ name }) => name));
  return Object.fromEntries(Object.entries(values).filter(([name]) => !names.has(name)));
}

/**
 * Whether phones can store the row. If they can't, it must not reach them: it would stop the whole
 * sync.
 */
export const isStorable = (tab: string, values: Values): boolean =>
  NEEDED[tab]!.every(({ name, fillsIn }) => fillsIn || !isEmpty(values[name]));

/**
 * Removes the texts from a row that nobody will read. The ids of other rows stay, since phones
 * can't store the row without them.
 */
export const blank = (values: Values): Values =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => {
      const isLong = typeof value === 'string' || (typeof value === 'object' && value !== null);
      return [name, isLong && !name.endsWith('_id') ? '' : value];
    }),
  );
