import { loadMilestones } from '@/milestones/milestones';
import { getDb, resetLocalData } from '@/store/db';

import { LARGE, largeFamily, storeRows } from '../support/large-family';
import { compare } from './figure';

/** The badges of a child that has read every evening for years. */
export async function benchMilestones(): Promise<void> {
  await resetLocalData();
  const family = largeFamily({ ...LARGE, children: 1 });
  const db = await getDb();
  await storeRows(db, family);
  const childId = family.children![0]!.id;
  const [log] = family.reading_logs!;
  /** Changes a reading first. Otherwise the app would use the data that it has already loaded. */
  const afterChange = (act: () => Promise<unknown>) => async () => {
    await db.run(`UPDATE reading_logs SET note = note WHERE id = ?`, [log!.id]);
    await act();
  };
  await compare(
    'Milestones from 30,000 readings',
    afterChange(() => loadMilestones(childId)),
    afterChange(() =>
      db.getAll(`SELECT * FROM reading_logs WHERE child_id = ? AND deleted = 0 ORDER BY read_at`, [
        childId,
      ]),
    ),
    4,
  );

  await resetLocalData();
}
