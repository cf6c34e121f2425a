/*
 * Plays through what happens when a question about a scanned book is accepted, refused or peeked
 * at, against a test service and sometimes a second phone. Before each test a child is added and
 * an unknown number is scanned, which leaves a placeholder book on the shelf. A test then stores a
 * draft, changes the shelf, the rights or the connection, and settles the draft. The results are
 * read from the phone's tables after a sync, so they include what the service made of them.
 */
import { waitFor } from '@testing-library/react-native';

import { lookupBook, nameScannedBook, retirePlaceholderInto } from '@/api/scanning';
import { markAway } from '@/store/away';
import { upsertChild } from '@/store/children';
import { ensureOnShelf, takeOffShelf } from '@/store/shelf';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { ENTRIES, isbnOf, idOf } from '../../service/catalogue/books';
import { unlistedEntries } from '../../service/catalogue/unlisted-entries';
import { openPhone } from '../../tests/support/phone';
import { insert, rowsOf } from '../../tests/support/rows';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { mayOnlyLog, signIn } from '../../tests/support/sign-in';
import { acceptScanDraft } from './accept-draft';
import { dismissAllIdentifyWatches } from './identify-watch';
import { peekScanDraft } from './peek-draft';
import { rejectScanDraft } from './reject-draft';
import {
  addPendingPickDraft,
  addScanDraft,
  clearScanDrafts,
  findScanDraft,
  listScanDrafts,
  type NewScanDraft,
  type ScanDraft,
} from './scan-drafts';
import { resolveScannedIsbn } from './scanned-isbn';

/** This book is in no book list, so a sync doesn't bring it before a test uses it. */
const stone = idOf('stone');
const unknown = '9799900000018';
/**
 * Empty values for the fields that a draft in these tests mostly leaves out.
 */
const about = { author: null, publisher: null, coverUrl: null, photoUri: null, isbn: null };
let service: TestService;
let child: string;
/**
 * The id of the placeholder. It is new for each test, so tables that are built before the tests
 * run can reach it only through a function.
 */
let scanned: string;

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  child = await upsertChild({ name: 'Mia', birthday: '2022-02-02' });
  scanned = (await resolveScannedIsbn(unknown)).bookId;
});
afterEach(async () => {
  // Lets requests through again before the clearing and the last sync, which would otherwise still
  // meet the failure that a test has set up. The service closes last, when no sync needs it any
  // more.
  service.between = null;
  await clearScanDrafts();
  await dismissAllIdentifyWatches();
  await waitForSyncIdle();
  await service.close();
});

/**
 * Stores a check-in draft and reads it back, so that tests hold it just as the store returns it.
 * The given fields are spread last and win over the defaults; even an intent of undefined takes
 * the check-in away.
 */
async function ask(draft: Partial<ScanDraft>): Promise<ScanDraft> {
  const checkin = { intent: 'checkin', childId: child } as const;
  const id = await addScanDraft({ title: '', ...about, ...checkin, ...draft } as NewScanDraft);
  return (await findScanDraft(id))!;
}
/**
 * Syncs first, then lists the books of the rows that aren't deleted. A book that was given back is
 * not among them: its row remains, marked as deleted and with a reason.
 */
const live = async (table: string) => {
  await syncFresh();
  return (await rowsOf(table, 'deleted = 0')).map((row) => row.book_id);
};
const giveBack = (bookId: string) => markAway(bookId, 'returned');
/**
 * The service does its work and only then does the connection fail. The phone sees an error
 * although the change has been made, which is the case a second attempt has to cope with.
 */
const loseAnswers = () =>
  void (service.between = async (_, answer) => {
    await answer();
    throw new Error('connection lost');
  });

test('a name is given once, although its answer was lost, and the reading is logged', async () => {
  const draft = await ask({ kind: 'name', bookId: scanned, title: '外公的梯子' });
  loseAnswers();
  await expect(acceptScanDraft(draft)).rejects.toThrow();
  // The failed attempt leaves the draft as it was, so it can be accepted again. The second attempt
  // must then end with one reading, not two.
  expect(await listScanDrafts()).toEqual([draft]);

  service.between = null;
  expect(await acceptScanDraft(draft)).toMatchObject({ logged: true, bookId: scanned });
  expect(await live('reading_logs')).toEqual([scanned]);
  expect(await rowsOf('books', `id = '${scanned}'`)).toMatchObject([{ title: '外公的梯子' }]);
  expect(await listScanDrafts()).toEqual([]);
});

test.each([
  ['was never there', []],
  ['had gone back before', [{ away_reason: 'returned', away_at: '2026-01-02 20:00:00' }]],
])('a photographed book is asked about until it is on the shelf: it %s', async (_, left) => {
  const { book } = await lookupBook('9799900000025');
  const row = { id: 'row', book_id: book!.id, deleted: 1, dirty: 1 };
  // Inserts one row or none: the empty list stands for a book that the shelf has never had.
  await insert('family_books', ...left.map((away) => ({ ...row, ...away })));
  await ask({ kind: 'name', bookId: scanned, title: '梯子' });
  const draft = await ask({ kind: 'name', bookId: book!.id, title: '梯子', isToShelve: true });
  const naming = { title: '梯子', author: null, publisher: null };
  await Promise.all([scanned, book!.id].map((id) => nameScannedBook(id, naming)));
  await syncFresh();
  // Both books now have their names, which settles the first draft. The second is also about
  // shelving, and its book isn't on the shelf yet, so it remains until it is accepted.
  await waitFor(async () => expect(await listScanDrafts()).toEqual([draft]));
  await acceptScanDraft(draft);
  expect(await live('family_books')).toEqual([scanned, book!.id]);
});

const volume = idOf(ENTRIES.find(({ set }) => set)!.key);
/**
 * This and found return functions, because the placeholder's id is not set until beforeEach has
 * run, long after the table of cases is built.
 */
const named = (source?: 'pages') => () =>
  ({ kind: 'name', title: '梯子', bookId: scanned, source }) as const;
const found = (bookId: string) => () =>
  ({ kind: 'shelf', bookId, placeholderId: scanned, claimsVolume: true }) as const;
test.each([
  ['taken off comes back with its name', takeOffShelf, named(), true],
  ['taken off comes back as an edition', takeOffShelf, found(stone), true],
  ['taken off stays away when its pages are read', takeOffShelf, named('pages'), false],
  ['returned stays away as a volume', giveBack, found(volume), false],
])('an unidentified book that was %s', async (_, leave, about, isBack) => {
  // The question is asked before the book leaves the shelf, so accepting it meets a shelf that has
  // changed in the meantime.
  const draft = await ask(about());
  await leave(scanned);
  const { bookId } = await acceptScanDraft(draft);
  expect(await live('family_books')).toEqual(isBack ? [bookId] : []);
  // The reading is logged in each case, whether or not the book comes back to the shelf.
  expect(await live('reading_logs')).toEqual([bookId]);
  const away = await rowsOf('family_books', `away_reason = 'returned'`);
  // The returned mark is found on the book that the draft settled on, so it isn't lost when a
  // volume takes over from the placeholder.
  expect(away.map((row) => row.book_id)).toEqual(leave === giveBack ? [bookId] : []);
});

test('a found book that was put on the shelf since the question came is the same copy', async () => {
  const draft = await ask({ kind: 'shelf', bookId: stone, placeholderId: scanned });
  const dad = await openPhone(service);
  await dad.signIn('13800000001');
  await dad.shelf.ensureOnShelf(stone);
  // Sends the other phone's shelf to the service before that phone is closed, so that the first
  // phone can come across it.
  await dad.syncs();
  dad.close();
  await acceptScanDraft(draft);
  // One entry is left: neither a second copy nor the placeholder.
  expect(await live('family_books')).toEqual([stone]);
});

const pick = { written: false, logIds: [], shelfWasNew: false };
// Both drafts are older than the book's coming and going, so accepting them must not undo the
// return.
test('a book that has come and gone since the question about it stays away', async () => {
  const drafts = [
    await ask({ kind: 'shelf', bookId: stone }),
    await ask({ kind: 'pick', bookId: stone, pick }),
  ];
  await ensureOnShelf(stone);
  await giveBack(stone);
  // The drafts are accepted one after the other. Both are check-ins of the same book for the same
  // child, and a single reading comes of them.
  for (const draft of drafts) await acceptScanDraft(draft);
  expect(await live('family_books')).toEqual([scanned]);
  expect(await live('reading_logs')).toEqual([stone]);
});

test.each([
  ['is an edition of the book', null, () => scanned],
  ['gives its place to the book', 'name-scanned', () => stone],
])('a confirmed cover: the placeholder %s', async (_, refused, settledOn) => {
  const draft = await ask({ kind: 'shelf', bookId: stone, placeholderId: scanned });
  // A refused request fails before it reaches the service, unlike in loseAnswers, where the work
  // is done and only the answer is missing. If naming the placeholder fails, the found book takes
  // its place on the shelf and in the reading; otherwise the placeholder's id is kept.
  service.between = ({ path }, answer) =>
    refused && path.includes(refused) ? Promise.reject(new Error('offline')) : answer();
  expect(await acceptScanDraft(draft)).toMatchObject({ bookId: settledOn(), logged: true });
  expect(await live('family_books')).toEqual([settledOn()]);
  expect(await live('reading_logs')).toEqual([settledOn()]);
});

test.each([
  ['the same book', stone],
  ['another one', idOf('garden')],
])('a scan that another phone has settled as %s is read and shelved once', async (_, theirs) => {
  const draft = await ask({ kind: 'shelf', bookId: stone, placeholderId: scanned });
  // Sends the scan to the service before the other phone opens and settles it.
  await syncFresh();
  const mum = await openPhone(service);
  await mum.signIn('13800000001');
  await retirePlaceholderInto(scanned, theirs);
  await mum.logs.addReadingLog(theirs);
  await mum.syncs();
  mum.close();

  expect((await acceptScanDraft(draft)).bookId).toBe(stone);
  expect(await live('family_books')).toContain(stone);
  // The other phone's reading is the only one, even where it settled on a different book.
  // Accepting the older draft adds no second reading.
  expect(await live('reading_logs')).toEqual([theirs]);
});

test.each([
  ['a cover', { kind: 'shelf', bookId: stone } as const],
  ['one of several books with a number', { kind: 'pick', bookId: stone, pick } as const],
])('who may only log hears of %s what becomes of it', async (_, about) => {
  // The first draft has its intent removed and is only about the shelf; the second is a check-in.
  // Both are stored before the right to change the shelf is taken away.
  const [toShelve, toLog] = [await ask({ ...about, intent: undefined }), await ask(about)];
  await mayOnlyLog(service);
  await expect(acceptScanDraft(toShelve)).rejects.toMatchObject({ status: 403 });
  // The reading goes through although the book can't be shelved, so the shelf below still has just
  // the placeholder.
  expect(await acceptScanDraft(toLog)).toMatchObject({ bookId: stone, logged: true });
  expect(await live('family_books')).toEqual([scanned]);
  expect(await live('reading_logs')).toEqual([stone]);
});

test('a book looked up to be read about stays off the shelf', async () => {
  // ask adds the check-in intent and the child here too, yet a lookup that came from a match logs
  // no reading. The second draft adds a number and a title, with the same result.
  const match = { kind: 'lookup', bookId: 'frame', sharedBookId: stone, viaMatch: true } as const;
  await acceptScanDraft(await ask({ ...match }));
  await acceptScanDraft(
    await ask({ ...match, isbn: isbnOf(unlistedEntries[0]!), title: '鼹鼠邮局' }),
  );
  expect(await live('family_books')).toEqual([scanned]);
  expect(await live('reading_logs')).toEqual([]);
});

test('a correction settles the question that it began with', async () => {
  const pick = { holderId: scanned, isbn: unknown, logIds: [], shelfWasNew: true, written: false };
  const draftId = await addPendingPickDraft(pick, { intent: 'checkin', childId: child });
  // Carries the id of the pending question, which is how accepting the lookup can clear that one
  // as well: no draft is left at the end, though only one was accepted.
  const notThis = { bookId: scanned, isbn: unknown, mode: 'checkin', draftId } as const;
  const draft = await ask({ kind: 'lookup', bookId: 'job', title: '雨天的鲸鱼', notThis });
  const { bookId, logged } = await acceptScanDraft(draft);
  expect(logged).toBe(true);
  expect(await live('family_books')).toContain(bookId);
  expect(await listScanDrafts()).toEqual([]);
});

test('a refused draft says what comes of it', async () => {
  const reject = async (draft: Partial<ScanDraft>) => {
    // The book id comes after the spread, so each refused draft is about the placeholder.
    const asked = await ask({ ...draft, bookId: scanned });
    const outcome = await rejectScanDraft(asked);
    // A refused draft stays in the store, with its outcome noted on it.
    expect(await findScanDraft(asked.id)).toMatchObject({ rejected: { outcome } });
    return outcome;
  };
  expect(await reject({ kind: 'shelf' })).toBe('dropped');
  expect(await reject({ kind: 'name', source: 'pages' })).toBe('dropped');
  expect(await reject({ kind: 'name' })).toBe('requeued');
  // The same refusal that was requeued a line earlier is dropped once the service's answer doesn't
  // arrive. The last case runs without answers too and still gets its own outcome.
  loseAnswers();
  expect(await reject({ kind: 'name' })).toBe('dropped');
  expect(await reject({ kind: 'name', source: 'ai-lookup' })).toBe('ai-rejected');
});

test('a draft opens its book as far as there is one', async () => {
  expect(await peekScanDraft(await ask({ kind: 'name', bookId: scanned }))).toBeNull();
  const shelf = await ask({ kind: 'shelf', bookId: stone });
  loseAnswers();
  await expect(peekScanDraft(shelf)).rejects.toThrow();
  service.between = null;
  expect(await peekScanDraft(shelf)).toBe(stone);
  loseAnswers();
  // After one successful look the book opens even without an answer from the service, whereas the
  // first look failed without one.
  expect(await peekScanDraft(shelf)).toBe(stone);
});
