import { TABLES as PHONE_TABLES } from '@/store/schema';

import { type Values } from '../core/rows';

const isEmpty = (value: unknown) => value === undefined || value === null;

/** What a phone's table can't hold empty, and whether it has something to put there by itself. */
const NEEDED = Object.fromEntries(
  Object.entries(PHONE_TABLES).map(([tab, columns]) => [
    tab,
    Object.entries(columns)
      .filter(([, type]) => type.includes('NOT NULL'))
      // A reading without its time is dated by the phone.
      .map(([name, type]) => ({ name, fillsIn: type.includes('DEFAULT') || name === 'read_at' })),
  ]),
);

/** Without the empty values that no phone could store: they say nothing. */
export function withoutGaps(tab: string, values: Values): Values {
  const gaps = NEEDED[tab]!.filter(({ name }) => name in values && isEmpty(values[name]));
  if (gaps.length === 0) return values;
  const names = new Set(gaps.map(({ name }) => name));
  return Object.fromEntries(Object.entries(values).filter(([name]) => !names.has(name)));
}

/** A row that lacks what phones need would stop the sync of each that gets it. */
export const isStorable = (tab: string, values: Values): boolean =>
  NEEDED[tab]!.every(({ name, fillsIn }) => fillsIn || !isEmpty(values[name]));

/** A row that nobody reads: without its words, but with what names other rows, which phones need. */
export const blank = (values: Values): Values =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => {
      const isLong = typeof value === 'string' || (typeof value === 'object' && value !== null);
      return [name, isLong && !name.endsWith('_id') ? '' : value];
    }),
  );
