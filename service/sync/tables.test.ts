import { SYNCED_TABLES, TABLES as ON_PHONE } from '@/store/schema';

import { TABLES } from './tables';

/** Columns that every row has, or that a phone keeps to itself. */
const OF_THE_SYNC = ['id', 'rev', 'dirty', 'deleted', 'created_at', 'updated_at'];

test('the service knows every column that phones share', () => {
  const unknown = SYNCED_TABLES.flatMap((table) => {
    const { columns, own = [] } = TABLES[table]!;
    return Object.keys(ON_PHONE[table])
      .filter((name) => ![...OF_THE_SYNC, ...columns, ...own].includes(name))
      .map((name) => `${table}.${name}`);
  });
  expect(unknown).toEqual([]);
});
