/*
 * Checks that a book which a family knows both as a single and as a volume of its box ends up as
 * one book. Each test talks to a fresh service as `mum` and `gran`, who start in separate
 * families: `split` makes a box with volumes, `scan` brings single books, and `homeOf` reads the
 * outcome back through a full sync. The shared variables are set anew before each test. Other
 * tests cover what must stay apart: different numbers, different authors and another family's
 * book.
 */
import { randomUUID } from 'node:crypto';

import { type PulledRow } from '@/api/wire/sync';

import { type Person, testService } from '../../test-client';
import { addVolumes } from '../add-volumes';
import { getBook, insertBook } from '../catalogue';

const [BOX, DAYS] = ['9787999999994', '9780140000047'];
const author = 'Arnold Lobel';
const TITLE = 'Days with Frog and Toad';

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
let gran: Person;
/** The id of the single book, which is everybody's, as Open Library has it. */
let days: string;
beforeEach(async () => {
  service = await testService();
  const real = { author, meta_source: 'openlibrary', pages: 64, publisher: 'Harper' };
  days = insertBook(service.service, { ...real, isbn: DAYS, title: TITLE }).id;
  mum = await service.signIn('13800000001');
  gran = await service.signIn('13800000002');
});
afterEach(() => service.close());

const scan = async (who: Person, isbn: string) => (await who.post('/books/scan', { isbn })).body;
const row = (book_id: string, more = {}) => ({ id: randomUUID(), book_id, deleted: 0, ...more });

/**
 * The scan comes first because it yields the id that both later calls need. The publisher 'Boxes'
 * differs from the single book's 'Harper', so a test can tell whose publisher a volume ends up
 * with.
 */
async function split(who: Person, titles: string[], isbn = BOX): Promise<string> {
  const { book_id: box } = await scan(who, isbn);
  const named = { title: 'Frog and Toad', author, publisher: 'Boxes' };
  await who.post(`/books/${box}/name-scanned`, named);
  await who.post(`/books/${box}/volumes/confirm`, { volumes: titles.map((title) => ({ title })) });
  return box;
}
/** All that a new phone of the family gets. */
async function homeOf(who: Person) {
  const { changes } = await who.sync({}, { since: 0 });
  const live = (tab: string): PulledRow[] =>
    (changes[tab] ?? []).filter(({ deleted }: PulledRow) => !deleted);
  // `books` is passed on unfiltered, while `live` drops deleted rows and gives an empty list for a
  // table that the sync didn't send.
  return { books: changes.books, shelf: live('family_books'), live };
}
const familyOf = async (who: Person) => (await who.get('/me')).body.family;
const volumesOf = async (who: Person, box: string) =>
  (await who.get(`/books/${box}/volumes`)).body.volumes;

test.each([
  ['came before its box', 'single, box'],
  ['came after its box', 'box, single'],
  ['was scanned without a connection', 'box, offline'],
])('a book that %s is the volume that was listed there', async (_, way) => {
  // The second title is in upper case, so comparing the raw strings would miss the single book.
  // The match has to come from the title keys.
  const titles = ['Frog and Toad together', TITLE.toUpperCase()];
  const place = { id: randomUUID(), name: 'Bed', deleted: 0 };
  await mum.sync({ book_locations: [place] });
  await scan(gran, DAYS);
  const box = way === 'single, box' ? null : await split(mum, titles);

  // Without a connection the phone makes up an id, and `pending_books` tells the service which
  // number belongs to it. The plan below names `days` in all three cases, deep inside its content.
  const id = way === 'box, offline' ? randomUUID() : days;
  if (way === 'single, box') await scan(mum, DAYS);
  const content = { days: [{ day: '1', books: [{ book_id: days }] }] };
  const about = {
    family_books: [row(id, { location_id: place.id })],
    reading_logs: [row(id, { read_at: '2026-03-01 19:00:00' })],
    family_notes: [row(id, { body: 'Kites!' })],
    family_sets: [{ id: randomUUID(), title: 'Bedtime', cover_book_id: id, deleted: 0 }],
    plans: [{ id: randomUUID(), child_id: randomUUID(), content, deleted: 0 }],
  };
  const pending_books = id === days ? [] : [{ id, isbn: DAYS, title: '待识别' }];
  const { id_map } = await mum.sync(about, { pending_books });
  const whole = box ?? (await split(mum, titles));
  // Either sync may report the new id, so both maps are read, and the later one wins.
  const books = { ...id_map.books, ...(await mum.sync()).id_map.books };

  const [, volume] = await volumesOf(mum, whole);
  expect(volume).toMatchObject({ isbn: DAYS, kind: 'volume', volume_no: 2, pages: 64 });
  // takePrinted counts a publisher that equals the box's as lacking, so 'Boxes' gives way to
  // 'Harper'.
  expect(volume.publisher).toBe('Harper');
  expect(books[id]).toBe(volume.id);
  const home = await homeOf(mum);
  expect(home.shelf).toHaveLength(3);
  for (const tab of Object.keys(about)) {
    expect(JSON.stringify(home.live(tab))).toContain(volume.id);
    expect(JSON.stringify(home.live(tab))).not.toContain(id);
  }
  expect(JSON.stringify(home.shelf)).toContain(place.id);
  expect(await scan(mum, DAYS)).toMatchObject({ book_id: volume.id, first_time: false });

  // Gran has no box, and keeps her single book.
  const theirs = await homeOf(gran);
  expect(theirs.shelf).toMatchObject([{ book_id: days }]);
  const single = theirs.books.find((book: { id: string }) => book.id === days);
  expect(single).toMatchObject({ kind: 'single', isbn: DAYS, title: TITLE });
  expect(await scan(gran, DAYS)).toMatchObject({ status: 'resolved', book_id: days });

  // Once the two become one family, her book is the volume, too.
  const { invite_code } = await familyOf(mum);
  await gran.post('/family/merge/request', { invite_code, primary_side: 'theirs' });
  await mum.post(`/family/merge/${(await familyOf(mum)).merge.id}/accept`);
  expect((await homeOf(mum)).shelf).toHaveLength(3);
});

test('volumes of one title, another edition and another author’s book stay apart', async () => {
  const box = await split(mum, ['Spring', 'Autumn']);
  const who = { familyId: (await familyOf(mum)).id, userId: mum.userId, childId: null };
  const alike = [3, 4].map((no) => ({ title: 'Stories', no }));
  const { books } = addVolumes(service.service, who, getBook(service.service.db, box)!, alike);
  const scanned = [];
  // The numbers end in 000 to 003. The first two books become volumes 3 and 4, in that order,
  // since a volume that has a number doesn't match a different one. The third finds no volume left
  // and the fourth has another author, so both keep their ids.
  for (const [at, by] of [author, author, author, 'Ida Marsh'].entries()) {
    const isbn = String(9787999999000 + at);
    const real = { isbn, title: 'Stories', author: by, meta_source: 'openlibrary' };
    const { id } = insertBook(service.service, real);
    scanned.push([id, (await scan(mum, isbn)).book_id]);
  }
  await mum.sync();
  const [[, one], [, two], ...others] = scanned;
  expect([one, two]).toEqual(books.map(({ id }) => id));
  others.forEach(([id, found]) => expect(found).toBe(id));
});

test('whoever knows the id of another family’s book gets nothing of it into a volume of their own', async () => {
  // Gran lists a volume of the same title, so the publisher 'Ours' is what shows whether anything
  // of this book reached hers.
  const told = { title: 'Spring', publisher: 'Ours', source: 'manual' };
  const { book } = (await mum.post('/books/adopt', told)).body;
  await split(gran, ['Spring', 'Autumn']);
  await gran.sync({ family_books: [row(book.id)] });
  expect(JSON.stringify((await homeOf(gran)).books)).not.toContain('Ours');
});
