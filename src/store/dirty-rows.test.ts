/*
 * Runs against the real store: each test puts rows into the tables, some marked as changed,
 * collects them as outgoing changes and compares the result. Together the tests cover the budget
 * of a page, the mark on rows that are sent again, the fingerprint, and texts that can't be
 * decoded.
 */
import { getDb, resetLocalData } from './db';
import { collectDirty, collectDirtyWithPrints, dirtyFingerprint } from './dirty-rows';
import { sendAgain } from './sent-rows';
import { insert } from '../../tests/support/rows';

beforeEach(() => resetLocalData());

test('a page takes what has room, table by table, and knows whether more waits', async () => {
  const dirty = (id: string) => ({ id, name: id, dirty: 1, rev: 7 });
  // 'b' goes in before 'a', so a page with room for one shows that the order of insertion decides,
  // not the id.
  await insert('children', dirty('b'), dirty('a'), { id: 'clean', name: 'c' });
  await insert('reading_logs', { id: 'log', book_id: 'bear', read_at: '2024-05-01', dirty: 1 });

  const page = await collectDirtyWithPrints(1);
  expect(page.changes).toMatchObject({ children: [{ id: 'b', name: 'b', client_rev: 7 }] });
  expect(page.changes.children![0]).not.toHaveProperty('dirty');
  expect([...page.prints.children!.keys()]).toEqual(['b']);
  // 'b' has used up the budget, so the log isn't taken, and a table without taken rows gets no key
  // at all.
  expect(page.changes.reading_logs).toBeUndefined();
  expect(page.more).toBe(true);

  await (await getDb()).run(`UPDATE children SET dirty = 0`);
  const rest = await collectDirtyWithPrints(1);
  expect(Object.keys(rest.changes)).toEqual(['reading_logs']);
  expect(rest).toMatchObject({ more: false });
});

test('what the service has lost is told again, and a change that waits stays one', async () => {
  const child = (id: string, rev: number, dirty = 0) => ({ id, name: id, rev, dirty });
  await insert('children', child('kept', 3), child('lost', 7), child('changed', 7, 1));
  // Of the revisions 3, 7 and 7, the first isn't above 5 and stays unsent. 'changed' has `dirty` =
  // 1 already and keeps it, so it goes out without `again`.
  await (await getDb()).withTransaction((tx) => sendAgain(tx, 5));
  const { children } = await collectDirty();
  expect(children!.map(({ id, again }) => [id, again])).toEqual([
    ['lost', true],
    ['changed', undefined],
  ]);
});

test('a fingerprint tells whether the family changed a row, not whether it was synced', () => {
  const row = { id: 'a', book_id: 'b', deleted: 0, dirty: 1, rev: 5 };
  expect(dirtyFingerprint(row)).toBe('[["book_id","b"],["deleted",0],["id","a"]]');
  expect(dirtyFingerprint({ ...row, dirty: 0, rev: 6 })).toBe(dirtyFingerprint(row));
  expect(dirtyFingerprint({ ...row, deleted: 1 })).not.toBe(dirtyFingerprint(row));
});

test('damaged texts are pushed as nothing and hold up nobody', async () => {
  const log = { book_id: 'bear', read_at: '2024-05-01', dirty: 1 };
  await insert(
    'reading_logs',
    { id: 'a', ...log, reason_tags: '["fun"' },
    { id: 'b', ...log, reason_tags: '["fun"]' },
  );
  await insert('goals', {
    id: 'g',
    child_id: 'mia',
    focuses: '["',
    lang_mix: '{"only":[]}',
    dirty: 1,
  });
  // This is no JSON at all, while the `lang_mix` above can be parsed and still ends up as null.
  await insert('plans', { id: 'p', content: 'damaged', dirty: 1 });
  expect(await collectDirty()).toMatchObject({
    reading_logs: [{ reason_tags: null }, { reason_tags: ['fun'] }],
    goals: [{ focuses: null, lang_mix: null }],
    plans: [{ content: null }],
  });
});
