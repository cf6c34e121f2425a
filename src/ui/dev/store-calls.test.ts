/*
 * Replays a story of store calls one at a time, and after each looks for rows that the call has
 * touched but left with `dirty = 0`. Triggers note the ids of inserted and updated rows in the
 * table `touched`.
 */
import { getDb } from '@/store/db';
import { SYNCED_TABLES } from '@/store/schema';

import { rowsOf } from '../../../tests/support/rows';
import { storeStory } from '../../../tests/support/store-story';
import { callStore } from './store-calls';

test('whatever a family changes waits to be sent', async () => {
  const story = storeStory();
  // The calls before this one run while there are no triggers yet, so their rows are not noted.
  const begins = story.findIndex(([name]) => !['resetLocalData', 'run'].includes(name));
  const ends = story.findIndex(([name]) => name === 'listShelfBooks');
  await callStore(story.slice(0, begins));
  const db = await getDb();
  await db.exec('CREATE TABLE touched (id TEXT)');
  for (const table of SYNCED_TABLES) {
    for (const event of ['INSERT', 'UPDATE']) {
      await db.exec(`CREATE TRIGGER ${event}_${table} AFTER ${event} ON ${table}
        BEGIN INSERT INTO touched VALUES (NEW.id); END`);
    }
  }
  const unsent: string[] = [];
  for (const call of story.slice(begins, ends)) {
    await callStore([call]);
    for (const table of SYNCED_TABLES) {
      const left = await rowsOf(table, 'dirty = 0 AND id IN (SELECT id FROM touched)');
      if (left.length > 0) unsent.push(`${call[0]}: ${table}`);
      // Otherwise a row left dirty by one call would hide that a later one forgets the flag. This
      // update fires the triggers too, so `touched` is emptied only afterwards.
      await db.run(`UPDATE ${table} SET dirty = 0 WHERE dirty > 0`);
    }
    await db.run('DELETE FROM touched');
  }
  // These two need not be sent: the service has made the plan itself, and when it merges one book
  // into another, it moves the facts itself.
  expect(unsent).toEqual(['moveBookRefs: family_book_facts', 'savePlanLocal: plans']);
});
