/*
 * Runs the drafts store through its exported functions and reads back what it keeps: which draft
 * replaces which, how many fit, when they expire and how they follow a book's new id. The builders
 * use the book's id as the title too, so a plain list shows which drafts survived and in what
 * order. All tests share one store, so the clock is set before each test and the drafts are
 * cleared after it.
 */
import { wipeLocalScope } from '@/api/scope';
import { kvGet } from '@/store/kv';

import { setClock } from '../../tests/support/clock';
import { insertBooks } from '../../tests/support/rows';
import {
  addPendingPickDraft,
  addScanDraft,
  clearScanDrafts,
  dropLookupDraftsForIsbn,
  findScanDraft,
  listScanDrafts,
  type LookupDraft,
  type NewScanDraft,
  rekeyScanDrafts,
  removeScanDraft,
  setScanDraftRejected,
  subscribeScanDrafts,
} from './scan-drafts';

const about = { author: null, publisher: null, coverUrl: null, photoUri: null, isbn: null };
const named = (bookId: string): NewScanDraft => ({ kind: 'name', bookId, title: bookId, ...about });
const shelved = (bookId: string, placeholderId?: string): NewScanDraft => ({
  kind: 'shelf',
  bookId,
  title: bookId,
  placeholderId,
  ...about,
});
const lookup = (bookId: string, more: Partial<LookupDraft> = {}): NewScanDraft => ({
  kind: 'lookup',
  bookId,
  title: bookId,
  ...about,
  ...more,
});
/**
 * The intent makes a look-up wait for an answer, so it gets the inbox's limits, not those of a
 * mere look-up.
 */
const checkin = (bookId: string) => lookup(bookId, { intent: 'checkin' });
const notThis = { bookId: 'refused', isbn: '1', mode: 'read', draftId: null } as const;
const bookIds = async () => (await listScanDrafts()).map(({ bookId }) => bookId);

beforeEach(() => setClock('2026-03-02 10:00'));
afterEach(clearScanDrafts);

test('what the user is asked about a book is asked once, the latest first', async () => {
  const first = await addScanDraft(named('a'));
  await addScanDraft(shelved('a'));
  await addScanDraft(named('a'));
  expect((await listScanDrafts()).map(({ kind }) => kind)).toEqual(['name', 'shelf']);
  expect(await findScanDraft(first)).toBeNull();

  await clearScanDrafts();
  await addScanDraft(lookup('photo 1', { sharedBookId: 'duck', isbn: '1' }));
  await addScanDraft(lookup('photo 2', { sharedBookId: 'duck', isbn: '2', notThis }));
  await addScanDraft(lookup('photo 3', { sharedBookId: 'duck', isbn: '1' }));
  await addScanDraft(lookup('photo 4', { isbn: '1' }));
  // Photo 3 has replaced photo 1, as both have the key `duck|1|`. Photo 2 has `duck|1|refused`,
  // since the refused book is part of the key. Photo 4 has no shared book and so no key.
  expect(await bookIds()).toEqual(['photo 4', 'photo 3', 'photo 2']);
  await dropLookupDraftsForIsbn('1');
  expect(await bookIds()).toEqual(['photo 2']);
});

test('two photos are two books, unless both show a scanned one', async () => {
  const photo = (photoUri: string, placeholderId?: string) =>
    addScanDraft({ ...shelved('duck', placeholderId), photoUri });
  // Without a placeholder the photo tells copies apart, so the second '2' replaces the first. With
  // one, the placeholder does, so photo 4 replaces photo 3.
  for (const uri of ['1', '2', '2']) await photo(uri);
  for (const uri of ['3', '4']) await photo(uri, 'scanned');
  await rekeyScanDrafts('scanned', 'named');
  expect((await listScanDrafts()).map(({ photoUri }) => photoUri)).toEqual(['4', '2', '1']);
});

test.each([
  ['a photographed book waits as long as the inbox keeps it', shelved, 200, 30],
  ['so does a look-up that carries a reading', checkin, 200, 30],
  ['what was only looked up stays for a day', lookup, 20, 1],
])('%s', async (_, draft, most, days) => {
  // Adds one more than fits, 201 for 200 or 21 for 20, so that draft 0 is pushed out.
  for (let at = 0; at <= most; at++) await addScanDraft(draft(`${at}`));
  // Look-ups and drafts that wait for an answer are counted apart: one takes no room from the other.
  await addScanDraft(draft === lookup ? shelved('other') : lookup('other'));
  expect(await bookIds()).toHaveLength(most + 1);
  expect(await bookIds()).not.toContain('0');
  // Where the clocks change meanwhile, these days end at another hour.
  const end = Date.now() + days * 86_400_000;
  // Draft 1 is now the oldest. It must last until a minute before the end and be gone at the end
  // itself, since a draft exactly as old as its limit has expired.
  setClock(new Date(end - 60_000).toISOString());
  expect(await bookIds()).toContain('1');
  setClock(new Date(end).toISOString());
  expect(await bookIds()).not.toContain('1');
});

test('an answered draft can be read for another day', async () => {
  const id = await addScanDraft(named('a'));
  setClock('2026-03-09 10:00');
  // The draft is a week old by now, but its last day is counted from the answer's own `at`.
  await setScanDraftRejected(id, { outcome: 'dropped', at: Date.now() });
  setClock('2026-03-10 09:59');
  expect(await findScanDraft(id)).toMatchObject({ rejected: { outcome: 'dropped' } });
  setClock('2026-03-10 10:00');
  expect(await findScanDraft(id)).toBeNull();
  // `findScanDraft` only skips an expired draft; the next change stores the list without it.
  await addScanDraft(named('today'));
  expect(JSON.parse((await kvGet('scan_drafts'))!)).toHaveLength(1);
});

test('drafts follow a book that gets its id from the service', async () => {
  await addScanDraft(named('local'));
  await addScanDraft(named('server'));
  await addScanDraft(shelved('duck', 'local'));
  await addScanDraft(lookup('photo', { notThis: { ...notThis, bookId: 'local' } }));
  const heard: number[] = [];
  const leave = subscribeScanDrafts((drafts) => heard.push(drafts.length));
  // The first three calls alter no draft, so the listener hears nothing between the four at the
  // start and the three after the last call.
  await rekeyScanDrafts('', 'server');
  await rekeyScanDrafts('stranger', 'server');
  await removeScanDraft('gone');
  await rekeyScanDrafts('local', 'server');
  leave();
  expect(heard).toEqual([4, 3]);
  // Both name drafts now ask about one book, and the newer is kept. Its title shows which it was,
  // since a new id leaves titles alone.
  expect(await listScanDrafts()).toMatchObject([
    { kind: 'lookup', bookId: 'photo', notThis: { bookId: 'server', isbn: '1' } },
    { kind: 'shelf', bookId: 'duck', placeholderId: 'server' },
    { kind: 'name', bookId: 'server', title: 'server' },
  ]);
});

test('a barcode of several books asks which one it was, and remembers what it owes', async () => {
  await insertBooks({ id: 'duck', title: '鸭子', author: '柳小满' });
  const conflict = { isbn: '979', shelfWasNew: true };
  // `written` is true by default, and a log id without an intent makes the draft a check-in.
  await addPendingPickDraft({ ...conflict, holderId: 'duck', logIds: ['log'] });
  await addPendingPickDraft(
    { ...conflict, holderId: 'unknown', logIds: [], written: false },
    { intent: 'checkin', childId: 'ann', scanAt: 7 },
  );
  expect(await listScanDrafts()).toMatchObject([
    { title: '979', pick: { written: false }, intent: 'checkin', childId: 'ann', scanAt: 7 },
    {
      title: '鸭子',
      author: '柳小满',
      pick: { written: true, logIds: ['log'] },
      intent: 'checkin',
    },
  ]);
});

test('a draft of one family does not reach the next', async () => {
  // Both calls start before the wipe and are awaited after it. The pick draft gives up if the
  // scope's epoch has changed while its book was read.
  const late = addPendingPickDraft({ holderId: 'a', isbn: '1', logIds: [], shelfWasNew: true });
  const added = addScanDraft(named('a'));
  await wipeLocalScope();
  await Promise.all([late, added]);
  expect(await bookIds()).toEqual([]);
});
