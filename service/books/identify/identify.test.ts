/*
 * Plays through what becomes of a scanned barcode, by way of a test service's routes: the search
 * for its name, the evaluation that follows, and the joining of books that turn out to be the
 * same. The tests move the service's clock instead of waiting: 16 seconds take them past a lookup,
 * which is given 15, and 26 more past an evaluation. Each test gets its own service, so the order
 * of requests and clock moves matters within a test, but not between tests.
 */
import { aiErrorsZh } from '@/strings/errors';

import { ENTRIES, idOf, isbnOf } from '../../catalogue/books';
import { unlistedEntries } from '../../catalogue/unlisted-entries';
import { type Person, testService } from '../../test-client';
import { insertBook, updateBook } from '../catalogue';
import { forgetFailures } from '../evaluation/evaluation';

type Running = Awaited<ReturnType<typeof testService>>;
let service: Running;
let mum: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
});
afterEach(() => service.close());

const scan = async (isbn: string) => (await mum.post('/books/scan', { isbn })).body;
const preview = async (id: string) => (await mum.get(`/books/${id}/preview`)).body;
/**
 * Takes seconds, while the clock counts milliseconds: later(16) adds 16,000, just more than the
 * 15,000 of a lookup.
 */
const later = (seconds: number) => void (service.clock.now += seconds * 1000);
/**
 * A search is started for this number but finds nothing, so a scan says "identifying" at first and
 * "unknown" once the lookup is over.
 */
const unknown = '9799900000018';

test('a barcode that the catalogue lacks is looked for, named and evaluated in time', async () => {
  const [mole] = unlistedEntries;
  const { status, book_id: id } = await scan(isbnOf(mole));
  expect(status).toBe('identifying');
  // The lookup ends with a find that is sure, so the book gets its title and its evaluation starts
  // at once. That is why the title is there while the status is still "analyzing".
  later(16);
  expect(await preview(id)).toMatchObject({ status: 'analyzing', book: { title: mole.title } });
  later(26);
  expect(await preview(id)).toMatchObject({ status: 'ready', book: { ai_status: 'done' } });
});

test('nobody waits for a real book where nobody can be asked about it, also beside invented ones', async () => {
  // Puts an invented book on the shelf first: its presence must not make the service start a
  // search for the real number below.
  await mum.post(`/books/${idOf('ducks')}/shelf`);
  const isbn = '9780140000047';
  const { status, book_id: id } = await scan(isbn);
  // With no search to expect, startLookup ends the lookup within the scan itself, so the answer is
  // "unknown" without any move of the clock.
  expect(status).toBe('unknown');
  expect((await mum.post(`/books/${id}/lookup-later`)).body).toEqual({ queued: false });
  await mum.post(`/books/${id}/name-scanned`, { title: 'Hats' });
  expect((await mum.post(`/books/${id}/enrich`)).body).toEqual({ queued: false });
  expect(await preview(id)).toMatchObject({ book: { title: 'Hats', ai_status: 'none' } });
});

test('a barcode that is only looked up says how far its book is, and shelves nothing', async () => {
  const lookup = async (isbn: string) => (await mum.post('/books/lookup', { isbn })).body;
  // An entry that has not been evaluated yet. Asking about it is enough to start its first
  // evaluation, hence "analyzing" below, though the book is on no shelf.
  const unread = ENTRIES.find((entry) => entry.unread && entry.summary)!;
  const asked = { status: 'identifying', book: { isbn: unknown }, on_shelf: false };
  expect(await lookup(unknown)).toMatchObject(asked);
  expect(await lookup(isbnOf(unread)!)).toMatchObject({ status: 'analyzing' });
  // Long enough for both: the lookup of the unknown number has ended without a name, and the
  // evaluation of the other book is done.
  later(26);
  expect(await lookup(unknown)).toMatchObject({ ...asked, status: 'unknown' });
  expect(await lookup(isbnOf(unread)!)).toMatchObject({
    status: 'ready',
    book: { id: idOf(unread.key) },
  });
  // The changes may lack the key altogether when no shelf row was written, which counts as empty
  // here.
  expect((await mum.sync()).changes.family_books ?? []).toEqual([]);
});

test('a book that has its name keeps it, whatever one family calls it', async () => {
  const ducks = idOf('ducks');
  const { title } = (await preview(ducks)).book;
  // Tries both ways of naming a scanned book, by a title and as an edition of another book.
  // Neither may change a book that is no placeholder.
  for (const name of [{ title: 'Ours' }, { edition_of: idOf('thunder') }]) {
    await mum.post(`/books/${ducks}/name-scanned`, name);
  }
  expect((await preview(ducks)).book.title).toBe(title);
});

test('two families that scan a new book at once share it in the end', async () => {
  const isbn = isbnOf(unlistedEntries[0]!);
  const dad = await service.signIn('13800000005');
  // Each family gets a placeholder of its own, since neither book has a name yet that would make
  // it everybody's.
  const { book_id: hers } = await scan(isbn);
  const { book_id: his } = (await dad.post('/books/scan', { isbn })).body;
  // Both lookups are due now. The first to end turns its placeholder into the shared book; the
  // other finds that one by its barcode and is merged into it, so both old ids lead to the same
  // book.
  later(16);
  const { id, title } = (await preview(hers)).book;
  expect((await dad.get(`/books/${his}/preview`)).body.book).toMatchObject({ id, title });
  for (const family of [mum, dad]) {
    const { changes } = await family.sync();
    // An array in toMatchObject must also agree in length, so this proves that each family has
    // exactly one row and no remainder of its placeholder.
    expect(changes.family_books).toMatchObject([{ book_id: id, deleted: 0 }]);
  }
});

test('a doubtful find has to be confirmed, and what nobody knows ends as unknown', async () => {
  // An entry that the search is not sure of. Its title is only stored as a proposal, and the book
  // stays nameless until somebody confirms it.
  const ladder = unlistedEntries.find(({ sure }) => !sure)!;
  const { book_id: doubtful } = await scan(isbnOf(ladder));
  const { book_id: lost } = await scan(unknown);
  later(16);
  const proposal = async (id: string) => (await mum.get(`/books/${id}/lookup-proposal`)).body;
  expect(await proposal(doubtful)).toMatchObject({ proposal: { title: ladder.title } });
  expect(await proposal(lost)).toEqual({ proposal: null });
  expect((await scan(unknown)).status).toBe('unknown');

  // Confirming the proposal means sending its title as the name, which also gets the evaluation
  // going.
  await mum.post(`/books/${doubtful}/name-scanned`, { title: ladder.title });
  later(26);
  expect((await preview(doubtful)).status).toBe('ready');
  // A search that found nothing may be started again, but not twice at a time: the second request
  // is turned down as "running".
  const again = await mum.post(`/books/${lost}/lookup-later`);
  expect(again.body).toEqual({ queued: true });
  expect((await mum.post(`/books/${lost}/lookup-later`)).body.reason).toBe('running');
});

test('a book with a name that nobody evaluates keeps nobody waiting, and is no failure', async () => {
  const { book_id: id } = await scan(unknown);
  // The lookup ends first and leaves its "not found" error on the book. Naming the book must clear
  // that error, as the next answer shows.
  later(16);
  const named = await mum.post(`/books/${id}/name-scanned`, { title: 'Our village' });
  expect(named.body).toMatchObject({ queued: false });
  const { body: found } = await mum.post('/books/lookup', { isbn: unknown });
  expect(found).toMatchObject({ status: 'ready', book: { ai_status: 'none', ai_error: null } });

  // An evaluation can still be asked for. It ends without a result, and the book then goes back to
  // "none" without an error instead of counting as failed.
  expect((await mum.post(`/books/${id}/enrich`)).body).toEqual({ queued: true });
  expect(await preview(id)).toMatchObject({ status: 'analyzing' });
  later(26);
  const asIs = { ai_status: 'none', ai_error: null };
  expect((await preview(id)).book).toMatchObject(asIs);

  // Writes the error of a vain lookup straight onto a book that has a name, and expects
  // forgetFailures to take it away again.
  updateBook(service.service.db, id, { ai_error: aiErrorsZh.notFound });
  forgetFailures(service.service);
  expect((await preview(id)).book).toMatchObject(asIs);
});

const entry = unlistedEntries.find(({ sure }) => sure)!;
/**
 * Adds a book by its title alone, without a barcode, and shelves it. The scanned placeholder and
 * this book are then two rows that the cases below have to bring together.
 */
const typed = async (title: string): Promise<string> => {
  const { id } = (await mum.post('/books/adopt', { title, source: 'manual' })).body.book;
  await mum.post(`/books/${id}/shelf`);
  return id;
};
// Each case gets the id of the waiting placeholder and its barcode, and names the book in its own
// way between two scans. They differ in whether the name comes before or after the lookup ends.
test.each<[string, (waiting: string, scan_isbn: string) => Promise<unknown>]>([
  [
    'its title is typed as the service finds another one',
    async (_, scan_isbn) => {
      later(16);
      await mum.post('/books/adopt', { title: 'Ours', scan_isbn, source: 'manual' });
    },
  ],
  [
    'the typed book is picked for it, which is then found',
    async (_, scan_isbn) => {
      const book_id = await typed('Ours');
      await mum.post('/books/adopt', { title: 'Ours', book_id, scan_isbn, source: 'search' });
      later(16);
    },
  ],
  [
    'the typed book is picked from those with a cover like it',
    async (waiting) => {
      await mum.post(`/books/${waiting}/name-scanned`, { edition_of: await typed('Ours') });
    },
  ],
])('a scanned book stands there once, though %s', async (_, names) => {
  const isbn = isbnOf(entry)!;
  await names((await scan(isbn)).book_id, isbn);
  expect((await scan(isbn)).status).toBe('resolved');
  const { family_books } = (await mum.sync({}, { since: 0 })).changes;
  // The answer may also hold rows marked as deleted, such as those of a book that was merged away,
  // so only the others are counted.
  expect(family_books.filter(({ deleted }: { deleted: number }) => !deleted)).toHaveLength(1);
});

test('what was said of a book holds when its title is picked from a search for its barcode', async () => {
  const say = (id: string, values: object) => mum.post(`/books/${id}/proposals`, { values });
  // One statement goes to the typed book and one to the placeholder. Adopting the find joins the
  // two, and both must survive it.
  await say(await typed('Owls'), { publisher: 'Ours' });
  const { book_id: id } = await scan(unknown);
  await say(id, { pages: '24' });
  const found = { title: 'Owls', author: 'Ida Marsh', publisher: 'Guessed', source: 'openlibrary' };
  await mum.post('/books/adopt', { ...found, scan_isbn: unknown });
  // The author comes from the find, since nobody had given one. The publisher "Ours" outlasts the
  // find's "Guessed", and the pages sent as text come back as a number.
  const said = { author: 'Ida Marsh', publisher: 'Ours', pages: 24 };
  expect((await preview(id)).book).toMatchObject(said);
  const { family_books } = (await mum.sync({}, { since: 0 })).changes;
  expect(family_books.filter(({ deleted }: { deleted: number }) => !deleted)).toHaveLength(1);
});

test('who refuses one book with a barcode gets the one that they name, not just any other', async () => {
  const [ducks, garden] = ['ducks', 'garden'].map(idOf);
  // Gives two books the same printed number, so that after a no to the first the second is the
  // obvious but not necessarily the right answer.
  service.service.db.run(
    'UPDATE books SET printed_isbn = ? WHERE id IN (?, ?)',
    unknown,
    ducks,
    garden,
  );
  const code = { isbn: unknown, scan_isbn: unknown, not_this: ducks };
  const adopt = async (title: string) =>
    (await mum.post('/books/adopt', { ...code, title, source: 'cover_ai' })).body.book;
  expect(await adopt('外公的梯子')).toMatchObject({ title: '外公的梯子', printed_isbn: unknown });
  const { title } = (await preview(garden)).book;
  // The title marks around the name must not keep it from matching the title in the catalogue.
  expect((await adopt(`《${title}》`)).id).toBe(garden);

  // The book that the family means is in the catalogue under another number.
  const typed = { title: '红线团', scan_isbn: unknown, not_this: ducks, source: 'manual' };
  const named = async (more = {}, who = mum) =>
    (await who.post('/books/adopt', { ...typed, ...more })).body.book.id;
  expect(await named()).toBe(idOf('red-thread'));
  const stranger = await service.signIn('13800000005');
  // The same title with a different author means another book, so this family must not be given
  // the one from the catalogue.
  expect(await named({ author: '另一个人' }, stranger)).not.toBe(idOf('red-thread'));
  // The next scan asks which of the books with this barcode it is.
  const { candidates } = (await mum.post('/books/lookup', { isbn: unknown })).body;
  expect(candidates.map(({ id }: { id: string }) => id)).toContain(idOf('red-thread'));
});

test('a placeholder gives all that it holds to the book that it was, for this family alone', async () => {
  const { book_id: id } = await scan(unknown);
  const { book_id: first } = await scan('9799900000100');
  // Builds a chain: the first placeholder goes into the second, which goes into the ducks below.
  // Its id must then lead to the end of the chain.
  await mum.post(`/books/${first}/retire-into`, { into: id });
  const log = { id: 'log', book_id: id, read_at: '2026-03-01 20:00:00', deleted: 0, client_rev: 0 };
  await mum.sync({ reading_logs: [log] });
  const retire = () => mum.post(`/books/${id}/retire-into`, { into: idOf('ducks') });
  // Retiring a book twice must succeed both times, so that a repeated request does no harm.
  expect([(await retire()).status, (await retire()).status]).toEqual([200, 200]);
  expect((await preview(first)).book.id).toBe(idOf('ducks'));
  const { changes } = await mum.sync();
  expect(changes.reading_logs).toMatchObject([{ id: 'log', book_id: idOf('ducks') }]);
  expect(changes.book_tombstones).toContainEqual({ id, into: idOf('ducks') });
  expect(await scan(unknown)).toMatchObject({ status: 'resolved', book_id: idOf('ducks') });

  // The barcode leads to the ducks only in the family that said so. Another family starts with a
  // search of its own.
  const stranger = await service.signIn('13800000005');
  const { body } = await stranger.post('/books/scan', { isbn: unknown });
  expect(body.status).toBe('identifying');
});

test('a barcode gets the title that the family has typed, whatever others have scanned of its book', async () => {
  const isbn = '9780140000047';
  const { id: caps } = insertBook(service.service, { title: 'Caps', isbn });
  const stranger = await service.signIn('13800000005');
  const { body: theirs } = await stranger.post('/books/scan', { isbn: unknown });
  // For the other family, the unknown barcode now also leads to the book that mum scans next. This
  // must not affect what her own barcode resolves to.
  await stranger.post(`/books/${theirs.book_id}/retire-into`, { into: caps });

  await scan(isbn);
  await mum.post(`/books/${caps}/retire-into`, { into: await typed('Hats') });
  expect((await scan(isbn)).book).toMatchObject({ title: 'Hats' });
});
