/*
 * Plays the phone and the service against each other on one artificial clock, and checks which
 * notices and questions a watched book leads to. A test scans or enqueues a book, changes the
 * service's database or its connection, and calls `after` to let time pass, sync and have the
 * watch judged. Results are read from the capsule's inbox, the scan drafts and the stored watch
 * list. The waiting times are chosen around the limits in `judgeWatched`: 15 seconds for a name
 * that needs no notice, six minutes for a title search.
 */
import { addToShelf, adoptBook } from '@/api/scanning';
import { wipeLocalScope } from '@/api/scope';
import { getCapsuleState } from '@/capsule';
import { getBook } from '@/store/books';
import { kvGet } from '@/store/kv';
import { strings } from '@/strings';
import { syncFresh, waitForSyncIdle } from '@/sync';
import { adoptBuiltinCopy } from '@/sync/builtin-copy';

import { getBook as bookThere, updateBook } from '../../service/books/catalogue';
import { mergeBook } from '../../service/books/same-book/merge-books';
import { idOf, isbnOf } from '../../service/catalogue/books';
import { unlistedEntries } from '../../service/catalogue/unlisted-entries';
import { setClock } from '../../tests/support/clock';
import { rowsOf } from '../../tests/support/rows';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { enqueueEnrich } from './enrich-queue';
import { tellIdentifyOutcomes } from './identify-outcomes';
import { isWatchingIdentify, queueLookupAndWatch, resumeIdentifyWatch } from './identify-watch';
import { retirePlaceholderBook } from './placeholder-books';
import { listScanDrafts } from './scan-drafts';
import { resolveScannedIsbn } from './scanned-isbn';

/**
 * In these tests the service finds the title of `mole` by itself, has only a proposal for
 * `ladder`, and knows nothing of `unknown`.
 */
const [mole, , ladder] = unlistedEntries.map(isbnOf);
const unknown = '9799900000018';
const { byHand } = strings('zh');
let service: TestService;
let now: number;

beforeEach(async () => {
  now = new Date(2026, 2, 2, 10).getTime();
  // Sets the clock before the service is made and the user signs in, so that both start at the
  // same time.
  passTime(0);
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
});
afterEach(async () => {
  await waitForSyncIdle();
  // The watch list outlives a test in its module, so books still watched would be judged in the
  // next one.
  await wipeLocalScope();
  await service.close();
});

function passTime(seconds: number): void {
  now += seconds * 1000;
  setClock(new Date(now).toISOString());
}
/**
 * Lasts until a test puts something else, or null, into `service.between`.
 */
const offline = () => void (service.between = () => Promise.reject(new Error('offline')));
/**
 * Lists the newest notice first, and leaves out those that don't lead to a book.
 */
const told = () =>
  getCapsuleState().inbox.flatMap(({ title, route }) => (route?.startsWith('/book/') ? title : []));

/**
 * Lets time pass, syncs, and has the phone check the books that it watches. The sync may have
 * started such a check already: then the first call only waits for its end.
 */
async function after(seconds: number): Promise<void> {
  passTime(seconds);
  await syncFresh();
  await resumeIdentifyWatch();
  await resumeIdentifyWatch();
}

test('a book scanned in a dead spot is looked for once the phone is back, and reported once', async () => {
  offline();
  const scan = await resolveScannedIsbn(mole!);
  expect(scan).toMatchObject({ isNew: true, status: 'identifying' });
  // Seven minutes exceed the six that a title search may take, but a book that still waits for its
  // first sync is kept whatever its age.
  await after(7 * 60);
  expect(told()).toEqual([]);
  expect(await isWatchingIdentify(scan.bookId)).toBe(true);

  service.between = null;
  // The scan is now 47 minutes old. No miss is told, because `at` starts anew when the service
  // gives the book its id.
  await after(40 * 60);
  expect(told()).toEqual([]);
  // One second more than the 15 within which a found name goes without notice. The entry then goes
  // on as a watch for the evaluation.
  await after(16);
  expect(told()).toEqual(['《鼹鼠邮局》认出来了']);
  await after(26);
  expect(told()).toEqual(['《鼹鼠邮局》分析好了', '《鼹鼠邮局》认出来了']);
  expect(await kvGet('identify_watch')).toBe('[]');
});

test('a book that nobody has evaluated is done with its name, and may come later for who asks for more', async () => {
  const { bookId } = await resolveScannedIsbn(unknown);
  // With `none` and no error the book counts as left as it is, so the watch ends with the name
  // instead of turning to the evaluation.
  updateBook(service.service.db, bookId, { title: 'Owl Moon', family_id: null, ai_status: 'none' });
  await after(1);
  // The name came at once, so there is no notice.
  expect([told(), await kvGet('identify_watch')]).toEqual([[], '[]']);

  for (const isWanted of [false, true]) {
    // The job has a title that was corrected since. The notice has to use the corrected one.
    enqueueEnrich(bookId, 'Owl Mon', isWanted);
    // `enqueueEnrich` returns before the watch has begun. Without this wait `after` could find
    // nothing to judge.
    while (!(await isWatchingIdentify(bookId))) await new Promise((go) => setTimeout(go, 5));
    await after(26);
    expect(await isWatchingIdentify(bookId)).toBe(false);
    // Both rounds end the watch on a book without evaluation. Only `isWanted` turns that into the
    // outcome `later`, which has this title.
    expect(told()).toEqual(isWanted ? ['《Owl Moon》还没分析完'] : []);
  }
  // An `ai_error` would be shown in red to every family that has the book.
  expect(await getBook(bookId)).toMatchObject({ ai_status: 'none', ai_error: null });
});

test('an evaluation of a book that nobody knows promises no ages', async () => {
  const { db } = service.service;
  const { bookId } = await resolveScannedIsbn(unknown);
  // `pending` keeps the watch going for the evaluation once the title is there.
  updateBook(db, bookId, { title: 'Owl Moon', family_id: null, ai_status: 'pending' });
  await after(1);
  // An evaluation that is done but has the evidence level `none` is told as `unclear`, not as
  // `analyzed`.
  updateBook(db, bookId, { ai_status: 'done', insight: '{"evidence_level":"none"}' });
  await after(26);
  const notice = { title: '《Owl Moon》', detail: '查过了，但公开资料太少，没法判断' };
  expect(getCapsuleState().inbox[0]).toMatchObject(notice);
});

test('a child, who can’t type a title, is sent to its parents', async () => {
  // Without photo reading, `nameIt` picks the texts that ask for the title, and only those differ
  // for a child.
  await adoptBuiltinCopy({ photo_reading: { enabled: false } });
  for (const [isChild, detail] of [
    [false, byHand.missDetail],
    [true, byHand.unknownForChild],
  ] as const) {
    tellIdentifyOutcomes([{ kind: 'miss', bookId: 'x', title: '' }], isChild);
    // `tellIdentifyOutcomes` doesn't wait for its receipts to be delivered.
    await new Promise((go) => setTimeout(go, 5));
    expect(getCapsuleState().inbox[0]).toMatchObject({ detail });
  }
});

test('a proposal is asked about, a miss told until the book has its name, and a lost answer is neither', async () => {
  const doubtful = await resolveScannedIsbn(ladder!);
  const miss = await resolveScannedIsbn(unknown);
  service.between = ({ path }, answer) =>
    path.includes('proposal') ? Promise.reject(new Error('connection reset')) : answer();
  // Ten minutes are past the search limit, so the phone asks for proposals. A broken connection is
  // no answer, and both entries stay for the next check.
  await after(10 * 60);
  expect([await listScanDrafts(), told()]).toEqual([[], []]);

  service.between = null;
  await after(1);
  expect(await listScanDrafts()).toMatchObject([
    { kind: 'name', source: 'ai-lookup', bookId: doubtful.bookId, title: '外公的梯子' },
  ]);
  expect(told()).toEqual(['这本还是没查到']);
  // A nameless book is told apart by its barcode.
  expect(getCapsuleState().inbox[0]!.detail).toContain(unknown);

  // Somebody names the book, perhaps on another phone.
  updateBook(service.service.db, miss.bookId, { title: '小熊的一天' });
  // The miss was filed with a `ref` that holds only while the book is nameless, so the name takes
  // it out of the inbox.
  await after(1);
  expect(told()).toEqual([]);
});

test('a search that was asked for in a dead spot is asked for again', async () => {
  const { bookId } = await resolveScannedIsbn(unknown);
  await after(16);
  expect(told()).toEqual(['这本还是没查到']);
  offline();
  // The error reaches the caller, yet the book is watched from here on, marked as `isUnasked`.
  await expect(queueLookupAndWatch(bookId, { isbn: unknown })).rejects.toThrow();
  // `isUnasked` is looked at before the age of the entry, so even after ten minutes there is no
  // second miss.
  await after(10 * 60);
  expect(await isWatchingIdentify(bookId)).toBe(true);

  service.between = null;
  // Forgets the earlier requests, so that the one found below can only come from the resumed
  // watch.
  service.heard = [];
  await after(1);
  expect(service.heard).toContain(`POST /books/${bookId}/lookup-later`);
  // The search has only just been asked for and its time starts anew, so the first miss is still
  // the only one.
  expect(told()).toHaveLength(1);
  await after(16);
  expect(told()).toHaveLength(2);
});

test('a scan is watched from its answer on, while the sync is still under way', async () => {
  let arrives = () => {};
  const held = new Promise<void>((resolve) => (arrives = resolve));
  service.between = async ({ path }, answer) => {
    if (path === '/sync') await held;
    return answer();
  };
  const scan = resolveScannedIsbn(mole!);
  const watched = async () => JSON.parse((await kvGet('identify_watch')) ?? '[]');
  // Gives up after about a second. The list is then empty and the last line fails, but only after
  // the sync has been released and the scan has ended.
  for (let waits = 0; waits < 200 && (await watched()).length === 0; waits += 1) {
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  const found = await watched();
  arrives();
  await scan;
  expect(found).toMatchObject([{ isbn: mole }]);
});

test.each([
  ['it has its name', false],
  ['it is a book that was typed before', true],
])(
  'an answer slower than the next sync takes nothing back from a scanned book: %s',
  async (_, isTyped) => {
    const { db } = service.service;
    const title = 'Owl Moon';
    const typed = isTyped ? (await adoptBook({ title, source: 'manual' })).book.id : null;
    if (typed) await addToShelf(typed);
    await syncFresh();
    // The first syncs fail, so the phone asks for the book alone.
    let isAsked = false;
    service.between = async ({ path }, answer) => {
      if (path === '/sync' && !isAsked) throw new Error('too weak');
      // Takes the answer before the book changes and hands it over after a sync has brought the
      // change, so the older state arrives last.
      const said = await answer();
      if (path !== `/books/${bookId}/preview` || isAsked) return said;
      // Has to come before `syncFresh` below, as syncs are refused until then.
      isAsked = true;
      if (typed) mergeBook(service.service, bookThere(db, bookId)!.family_id!, bookId, typed);
      else updateBook(db, bookId, { title });
      await syncFresh();
      return said;
    };
    const { bookId } = await resolveScannedIsbn(unknown);
    await resumeIdentifyWatch();
    await syncFresh();
    expect(isAsked).toBe(true);
    // Exactly one row may have the barcode: the typed book after the merge, otherwise the scanned
    // one with its new title.
    expect(await rowsOf('books', `isbn = '${unknown}'`)).toMatchObject([
      { id: typed ?? bookId, title },
    ]);
  },
);

test('a book that may be several is a question, not a find', async () => {
  // Two books now share the barcode, so the scan can't tell which one was meant.
  service.service.db.run(
    'UPDATE books SET printed_isbn = ? WHERE id IN (?, ?)',
    ...[unknown, idOf('ducks'), idOf('garden')],
  );
  offline();
  await resolveScannedIsbn(unknown);
  service.between = null;
  await after(1);
  // While a `pick` draft asks about a book, its title ends the watch without a `found` notice.
  expect(await listScanDrafts()).toMatchObject([{ kind: 'pick' }]);
  expect(told()).toEqual([]);
});

test('nothing more is heard of a placeholder whose book the user has named', async () => {
  const { bookId } = await resolveScannedIsbn(unknown);
  // The service never hears that the placeholder is retired, so the silence has to come from the
  // phone.
  service.between = ({ path }, answer) =>
    path.endsWith('retire-into') ? Promise.reject(new Error('connection reset')) : answer();
  await retirePlaceholderBook(bookId, idOf('ducks'));
  await after(10 * 60);
  expect(told()).toEqual([]);
});

test('what is found for one family is not told to the next', async () => {
  const { bookId } = await resolveScannedIsbn(mole!);
  // Waits for the check of the watched books that the scan's own sync has started.
  await resumeIdentifyWatch();
  // Past the 15 seconds, so a found name would be told if the family had stayed.
  passTime(16);
  let arrives = () => {};
  const asked = new Promise<void>((resolve) => {
    service.between = async ({ path }, answer) => {
      if (path !== '/sync') return answer();
      resolve();
      await new Promise<void>((go) => (arrives = go));
      return answer();
    };
  });
  // Not awaited yet: its sync hangs until `arrives` is called, and the wipe has to fall in
  // between.
  const look = resumeIdentifyWatch();
  await asked;
  await wipeLocalScope();
  service.between = null;
  arrives();
  await look;
  expect(told()).toEqual([]);
  expect(await isWatchingIdentify(bookId)).toBe(false);
});
