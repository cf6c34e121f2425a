/*
 * Checks the searches, the adopting of books from outside and the listing of sets through the
 * routes, as a signed-in parent would use them. The tests share one service and one parent, so
 * books adopted or shelved in one test are still there in those after it. Most steps adopt a book
 * with an awkward title, then search for it as people would type it.
 */
import { idOf, isbnOf } from '../../catalogue/books';
import { searchedEntries } from '../../catalogue/searched-entries';
import { type Person } from '../../test-client';
import { testService } from '../../test-client';
import { updateBook } from '../catalogue';
import { spokenOf } from './spoken-of';

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;

beforeAll(async () => {
  service = await testService();
  mum = await service.signIn('13800000011');
});
afterAll(() => service.close());

const titles = (found: { title: string }[]) => found.map(({ title }) => title);
/**
 * The query is encoded because some of the searches hold blanks, Chinese characters or a bare
 * percent sign. The scope decides which of the two lists, db and external, the answer has.
 */
const search = async (q: string, scope: string) =>
  (await mum.get(`/books/search?q=${encodeURIComponent(q)}&scope=${scope}`)).body;

test('a search finds the catalogue’s books by every word, and others outside it', async () => {
  // Puts this book as far back as the newest one of a large catalogue.
  service.service.db.run(`UPDATE books SET rowid = 9000 WHERE title = 'Hello, Snowflake'`);
  const { db, external } = await search('阿墩 云', 'db');
  expect([titles(db), external]).toEqual([['阿墩捡到一朵云'], undefined]);
  // Books are read in blocks of 4000 row numbers. Row 9000 lies in the third, from 8001 to 12000,
  // so this fails if the search stops early.
  expect(titles((await search('hello SNOW', 'db')).db)).toEqual(['Hello, Snowflake']);
  expect(titles((await search("grandpa's  LEFT", 'db')).db)).toEqual(['My Grandpa’s Left Pocket']);
  expect(titles((await search('吃饭啦,小碗', 'db')).db)).toContain('吃饭啦，小碗');
  // Nobody types the marks and blanks of a Chinese title.
  expect(titles((await search('吃饭啦小碗', 'db')).db)).toContain('吃饭啦，小碗');
  await mum.post('/books/adopt', { title: 'DK 博物馆' });
  await mum.post('/books/adopt', { title: '爸爸的一天', author: '安东尼·布朗' });
  expect(titles((await search('DK博物馆', 'db')).db)).toEqual(['DK 博物馆']);
  expect(titles((await search('安东尼布朗', 'db')).db)).toEqual(['爸爸的一天']);
  // The longest word typed is "and", which the stored title lacks. The "&" lets the row past the
  // database's filter, so that the normalised forms can be compared.
  await mum.post('/books/adopt', { title: 'Zo & Vy' });
  expect(titles((await search('zo and vy', 'db')).db)).toEqual(['Zo & Vy']);
  await mum.post('/books/adopt', { title: 'École' });
  expect(titles((await search('ecole', 'db')).db)).toEqual(['École']);
  await mum.post('/books/adopt', { title: 'Gutes Herz, Straße 7' });
  expect(titles((await search('strasse herz.', 'db')).db)).toEqual(['Gutes Herz, Straße 7']);
  await mum.post('/books/adopt', { title: "Dad's Shoes" });
  // A straight apostrophe doesn't let a row past the filter unchecked. For the second spelling the
  // database must find "dads" itself, which works because apostrophes are taken out of both sides.
  for (const typed of ['dads shoes', 'dad’s', 'DAD shoes']) {
    expect(titles((await search(typed, 'db')).db)).toEqual(["Dad's Shoes"]);
  }
  await mum.post('/books/adopt', { title: 'Granny`s Hat' });
  expect(titles((await search('granny’s', 'db')).db)).toEqual(['Granny`s Hat']);
  // The English title has neither word. Entries from outside are also compared by author and
  // themes.
  const outside = (await search('恐龙 图书馆', 'external')).external;
  expect(outside).toMatchObject([
    { title: 'A Dinosaur Is Not a Bookmark', meta_source: 'googlebooks', dd_pid: null },
  ]);
  // A percent sign leaves no words to search for, so it finds nothing instead of matching every
  // row.
  expect(await search('%', 'all')).toEqual({ db: [], external: [] });
});

test('the wide search looks for what a book is about, and leaves out what was shown', async () => {
  const ask = async (more: object) =>
    titles((await mum.post('/books/ai-search', { q: '关于恐龙的书', ...more })).body.candidates);
  const found = await ask({});
  expect(found).toContain('霸王龙不刷牙');
  expect(found).toContain('恐龙睡觉要盖几床被子');
  expect(await ask({ exclude: found, more: true })).not.toContain(found[0]);
  // "Our" is idle, which leaves two words. One hit would be enough, since half of two is one, so
  // no book may mention either.
  expect(await ask({ q: 'Our Photo Album' })).toEqual([]);
  expect(await ask({ q: 'bedtime' })).not.toEqual([]);

  // "Bad" doesn't find a badger, and "the" doesn't find every book that says it.
  const { book } = (await mum.post('/books/adopt', { title: 'Badger and the Broken Kite' })).body;
  expect(await ask({ q: 'The Bad Seed' })).not.toContain(book.title);
  expect(await ask({ q: 'afraid of the dark' })).toContain('打雷的时候我们说悄悄话');
  expect(await ask({ q: 'badgers' })).toEqual([book.title]);
  // Unlike the search by title, this one leaves out books for adults even when they stand on the
  // family's shelf.
  updateBook(service.service.db, book.id, { audience: 'adult' });
  expect(await ask({ q: 'badgers' })).toEqual([]);

  // Many words take hardly longer than one, so that nobody else is kept waiting.
  const text = 'Owls and badgers '.repeat(20_000);
  // The text has 340,000 characters and no fox, so no word can end the search early by being
  // found.
  const msFor = (words: number) => {
    const start = performance.now();
    spokenOf(Array(words).fill('fox'))(text);
    return performance.now() - start;
  };
  // Comparing two runs keeps the limit independent of the machine's speed. Reading the text again
  // for each word would take about 100 times as long, not under 20.
  expect(msFor(100)).toBeLessThan(20 * msFor(1));
});

test('a list’s title finds books about the same, not every book that says “the”', async () => {
  const related = async (text: string) =>
    (await mum.post('/books/related', { text })).body.books.map(({ id }: { id: string }) => id);
  expect(await related('For the')).toEqual([]);
  // "Owl" finds neither a bowl nor a growl.
  expect(await related('Owl')).toEqual([]);
  const sleepy = await related('Books for the bedtime');
  expect(sleepy.length).toBeGreaterThan(0);
  expect(sleepy.length).toBeLessThan(30);

  // Only books that the family's phones have are found: another one couldn't be picked.
  expect(await related('Whistling')).toEqual([]);
  await mum.post(`/books/${idOf('lantern-drain')}/shelf`);
  expect(await related('Whistling')).toEqual([idOf('lantern-drain')]);
  expect(await related('Drains')).toEqual([idOf('lantern-drain')]);
});

test('a book taken in from outside keeps its cover, unless somebody made the address up', async () => {
  const [{ external }, other] = [await search('刷牙', 'external'), searchedEntries[1]];
  const { body } = await mum.post('/books/adopt', { ...external[0], source: 'dangdang' });
  expect(body.book).toMatchObject({ title: '霸王龙不刷牙', cover_url: external[0].cover_url });
  expect(titles((await search('霸王龙', 'all')).db)).toEqual(['霸王龙不刷牙']);
  // Once adopted, the book is visible to the family under its ISBN, so it's no longer offered from
  // outside.
  expect((await search('刷牙', 'external')).external).toEqual([]);

  // The signature is genuine but belongs to another cover's address. The book is still adopted,
  // only without a cover.
  const forged = { title: other.title, isbn: isbnOf(other), cover_url: 'https://evil.example/x' };
  const adopted = await mum.post('/books/adopt', { ...forged, cover_sig: external[0].cover_sig });
  expect(adopted.body.book.cover_url).toBeNull();
});

test('a book comes in its own set and in boxes that hold it too', async () => {
  await mum.post(`/books/${idOf('thunder')}/shelf`);
  const { sets } = (await mum.get(`/books/${idOf('slow-train')}/sets`)).body;
  // The book on the shelf counts as one of the box's five. The box isn't this book's own set,
  // hence home is false.
  expect(sets).toMatchObject([{ id: idOf('bedtime-box'), total: 5, held: 1, home: false }]);
  const { volumes } = (await mum.get(`/books/${idOf('bedtime-box')}/volumes`)).body;
  expect(volumes[1]).toMatchObject({ id: idOf('slow-train'), member: true, set_no: 2 });
  const home = (await mum.get(`/books/${idOf('flap-hat')}/sets`)).body.sets;
  expect(home).toMatchObject([{ id: idOf('flaps'), total: 6, held: 0, home: true }]);
});
