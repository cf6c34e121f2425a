import { RANGE_KEYS } from '@/insights/figures/limits';
import { computeReport, loadAnalyticsInput } from '@/insights/figures/report';
import { getDb, resetLocalData } from '@/store/db';

import { largeFamily, storeRows } from '../support/large-family';
import { compare } from './figure';

/** The insights of four children over all ranges, after years of reading. */
export async function benchInsights(): Promise<void> {
  await resetLocalData();
  const family = largeFamily();
  const db = await getDb();
  await storeRows(db, family);
  const [log] = family.reading_logs!;
  /** Changes a reading first. Otherwise the app would use the data that it has already loaded. */
  const afterChange = (act: () => Promise<unknown>) => async () => {
    await db.run(`UPDATE reading_logs SET note = note WHERE id = ?`, [log!.id]);
    await act();
  };
  await compare(
    'Insights from 30,000 readings',
    afterChange(async () => {
      for (const { id } of family.children!) {
        const input = await loadAnalyticsInput(id as string);
        for (const range of RANGE_KEYS) computeReport(input, range);
      }
    }),
    afterChange(() => db.getAll(`SELECT * FROM reading_logs WHERE deleted = 0 ORDER BY read_at`)),
    6,
  );
  await resetLocalData();
}
