/*
 * Checks what remains of a family after its last parent closes the account: when the erasure
 * starts, what stops it, and which rows and photos outlive it. The tests send requests to a test
 * service and move its clock by hand. The helpers work on `running`, so a test must assign it
 * first. `readingParent` fills a family with text to look for, `passDays` brings on the daily
 * counts, and `passMoments` gives the erasure its time.
 */
import { mkdtempSync, readdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { plainPhoto } from '../../tests/support/photos';
import { insertBook } from '../books/catalogue';
import { idOf } from '../catalogue/books';
import { isUnderWay } from '../core/later';
import { keepPhoto } from '../core/photos';
import { addMember } from '../family/families';
import { mergeFamilies } from '../merging/merge-families';
import { testService } from '../test-client';
import { countEmptyDays, NAMED_ELSEWHERE } from './closed-accounts';

const DAY_MS = 86_400_000;
const book_id = idOf('pip-puddle');

let running: Awaited<ReturnType<typeof testService>>;
afterEach(() => running.close());

/**
 * A request follows each jump of the clock. The count of empty days goes up by one per run,
 * however long the jump was, so thirty days need thirty steps.
 */
const pass = async (times: number, ms: number) => {
  for (let at = 0; at < times; at += 1) {
    running.clock.now += ms;
    await running.call('/auth/config', undefined, undefined, 'GET');
  }
};
const passDays = (days: number) => pass(days, DAY_MS);
/** Enough for each step of an erasure. */
const passMoments = () => pass(40, 1000);

/** A parent who has written "Quirin" wherever a family can. */
async function readingParent(phone: string) {
  const mum = await running.signIn(phone);
  const { id: family } = (await mum.get('/me')).body.family;
  const image_base64 = await plainPhoto();
  await mum.post('/family/name', { name: 'Quirin’s home' });
  await mum.post('/me/display-name', { name: 'Wanda' });
  await mum.post('/me/avatar', { image_base64 });
  const note = (body: string) => ({ family_notes: [{ id: 'note', book_id, body, deleted: 0 }] });
  await mum.sync({
    children: [{ id: 'child', name: 'Quirin', deleted: 0 }],
    family_books: [{ id: 'shelved', book_id, deleted: 0 }],
    ...note('Quirin laughed'),
  });
  // Has the same id as before, so it replaces the first text. That leaves one row for `notes()`,
  // and the earlier wording has to vanish from the files, too.
  await mum.sync(note('Quirin laughed twice'));
  await mum.post('/children/child/avatar', { image_base64 });
  await mum.post('/feedback', { body: 'Quirin wants more ducks' });
  insertBook(running.service, { title: 'Quirin and the bear', family_id: family });
  return { mum, family };
}

const photos = () => running.service.db.all('SELECT 1 FROM photos').length;
const notes = () => running.service.db.all(`SELECT 1 FROM rows WHERE tab = 'family_notes'`).length;

test('thirty days after its last account was closed, a family is gone from the files', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'closed-'));
  const data = join(folder, 'wrenfold.db');
  // Searches the raw bytes of each file instead of asking the database, since deleted text can
  // linger in pages that no query reads. The checkpoint first moves the write-ahead log into the
  // main file.
  const holds = (text: string) => {
    running.service.db.script('PRAGMA wal_checkpoint(TRUNCATE)');
    return readdirSync(folder).some((name) => readFileSync(join(folder, name)).includes(text));
  };
  running = await testService({ data });
  const { clock } = running;
  const before = photos();
  const { mum } = await readingParent('13800000001');
  const dad = await running.signIn('13800000002');
  for (const parent of [mum, dad]) {
    await parent.post(`/books/${book_id}/vocab/report`, {
      word: 'splash',
      reason: 'inappropriate',
    });
  }
  await dad.sync({ family_vocab: [{ id: 'word', book_id, word: 'splash', deleted: 0 }] });

  await mum.post('/me/deactivate');
  // Two pictures were stored, the parent's and the child's. Closing the account drops the parent's
  // picture and nickname at once; the rest waits for the erasure.
  expect(photos()).toBe(before + 1);
  expect([holds('Quirin'), holds('Wanda')]).toEqual([true, false]);
  await passDays(29);
  await running.close();
  // The same `clock` object goes back into `running`, so `passDays` still moves the time that the
  // new service sees. The 29 days counted so far must have survived in the file: two more make 31,
  // the first number above the 30 that are kept.
  running = { ...(await testService({ data, now: () => clock.now })), clock };
  expect(holds('Quirin')).toBe(true);
  await passDays(2);
  await passMoments();
  expect(photos()).toBe(before);
  // Two families have reported the word. That still protects the children of others.
  const gran = await running.signIn('13800000003');
  const { words } = (await gran.get(`/books/${book_id}/vocab/shared`)).body;
  expect(words.map(({ word }: { word: string }) => word)).not.toContain('splash');
  expect(holds('Quirin')).toBe(false);
});

const rejoin = (family: string, userId: string) =>
  addMember(running.service, family, userId, 'owner', 'active');

test.each([
  ['somebody belongs to it again', rejoin],
  [
    'it has become part of another family',
    (family: string, userId: string) => {
      const { service } = running;
      const other = service.db.get<{ id: string }>('SELECT id FROM families WHERE id <> ?', family);
      rejoin(family, userId);
      mergeFamilies(service, family, other!.id);
    },
  ],
])('nothing more of a family goes once %s', async (_, act) => {
  running = await testService();
  await running.signIn('13800000002');
  const { mum, family } = await readingParent('13800000001');
  await mum.post('/me/deactivate');
  await pass(1, 2000 * DAY_MS);
  await passMoments();
  // The clock was only wrong for a moment, and the service starts again.
  running.clock.now -= 2000 * DAY_MS;
  // The jump of 2000 days counted as one, but the next count is now noted for years ahead. This
  // call brings it back to tomorrow. So 1 + 29 makes 30, which isn't enough yet, and one more day
  // starts the erasure.
  countEmptyDays(running.service);
  await passDays(29);
  expect(isUnderWay(running.service, 'erase-family', family)).toBe(false);
  await passDays(1);
  expect(isUnderWay(running.service, 'erase-family', family)).toBe(true);
  // The erasure checks again that the family is empty before it deletes anything, so either change
  // stops it.
  act(family, mum.userId);
  await passDays(40);
  expect(notes()).toBe(1);
});

test('a photo stays where another family sees it as a cover', async () => {
  running = await testService();
  const { service } = running;
  const { mum, family } = await readingParent('13800000001');
  const dad = await running.signIn('13800000002');
  const dads = (await dad.get('/me')).body.family.id;
  const photo = { bytes: Buffer.from('photo'), thumb: Buffer.from('photo') };
  // One is a shared book, the others are each family's own.
  const covers = [null, dads, family].map((family_id) => {
    // All three are kept for the family that goes, so the book showing the photo decides: a shared
    // one or another family's saves it.
    const cover_url = keepPhoto(service, 'covers', family, photo);
    return insertBook(service, { title: 'Bear', family_id, cover_url }).cover_url;
  });
  await mum.post('/me/deactivate');
  await passDays(31);
  await passMoments();
  const isThere = (path: string | null) =>
    service.db.all('SELECT 1 FROM photos WHERE path = ?', path).length === 1;
  expect(covers.map(isThere)).toEqual([true, true, false]);
});

test('each table that may hold something of a family is erased with it', async () => {
  running = await testService();
  // Finds the tables without a `family_id` column. The erasure silently passes over these unless
  // `NAMED_ELSEWHERE` has a condition for them.
  const tables = running.service.db.all<{ name: string }>(
    `SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT IN
       (SELECT t.name FROM sqlite_schema t JOIN pragma_table_info(t.name) c WHERE c.name = 'family_id')`,
  );
  const others = tables.map(({ name }) => name).filter((name) => !(name in NAMED_ELSEWHERE));
  // The rows of a new table should name their family in `family_id`, or be erased by `NAMED_ELSEWHERE`. Only
  // tables without anything of a family belong into this list.
  expect(others.sort()).toEqual([
    'attempts',
    'book_tombstones',
    'counter',
    'counter_gaps',
    'decor_taps',
    'families',
    'faq_votes',
    'later',
    'merges',
    'outside_books',
    'outside_questions',
    'pushes',
    'settings',
  ]);
});
