/*
 * Times the reads behind the plan tab for the first child of a large family, against plain reads
 * of whole tables. Local data is cleared before the rows are stored and again at the end, so that
 * the next benchmark starts without them.
 */
import { loadListLanes } from '@/plan/lanes/load-lanes';
import { listBookLists } from '@/store/book-lists';
import { getDb, resetLocalData } from '@/store/db';
import { datePlanDays } from '@/store/plan-days';
import { getLatestPlan } from '@/store/plans';
import { getLastWeekLogCount } from '@/store/reading-stats';
import { countShelfBooks } from '@/store/shelf';

import { largeFamily, storeRows } from '../support/large-family';
import { compare } from './figure';

/** What the plan tab reads for its first drawing, in a family with many lists. */
export async function benchPlan(): Promise<void> {
  await resetLocalData();
  const family = largeFamily();
  const db = await getDb();
  await storeRows(db, family);
  const childId = family.children![0]!.id;
  // The days are worked out from the plan, so these two steps can't run side by side like the
  // other reads. The stored rows must include a plan for this child.
  const loadDays = async () => datePlanDays((await getLatestPlan(childId))!, childId);
  await compare(
    'Plan tab with 200 lists, 5,000 books and 30,000 readings',
    () =>
      Promise.all([
        listBookLists(),
        loadListLanes(childId),
        loadDays(),
        countShelfBooks(),
        getLastWeekLogCount(childId),
      ]),
    async () => {
      // With a limit of 3, plain reads of 50 ms allow the tab 150.
      await db.getAll(`SELECT * FROM plans WHERE child_id = ?`, [childId]);
      await db.getAll(`SELECT * FROM family_books`);
      await db.getAll(
        `SELECT l.*, i.*, b.* FROM book_lists l JOIN book_list_items i ON i.list_id = l.id
         JOIN books b ON b.id = i.book_id`,
      );
    },
    3,
  );
  await resetLocalData();
}
