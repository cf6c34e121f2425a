/*
 * Sends whole requests to a test service in which several families sign in, and checks what each
 * of them sees of books that one family has made its own. Such a book starts with a scanned
 * barcode, and the family types in its title or its volumes. Then other families scan, import or
 * sync, or the box is retired into another book. A sync since 0 shows what a family holds
 * afterwards. Each test has its own service and moves its clock by hand.
 */
import { randomUUID } from 'node:crypto';

import { utils, write } from '@e965/xlsx';

import { type CatalogueBook } from '@/api/wire/books';
import { type PulledRow } from '@/api/wire/sync';

import { idOf, isbnOf } from '../catalogue/books';
import { unlistedEntries } from '../catalogue/unlisted-entries';
import { shelfTable } from '../export/shelf-table';
import { type Person, testService } from '../test-client';

test('whoever knows the id of another family’s own book learns nothing of it', async () => {
  const service = await testService();
  const { db } = service.service;
  const mum = await service.signIn('13800000001');
  const stranger = await service.signIn('13800000002');
  const book_id = (await mum.post('/books/scan', { isbn: '9787999999994' })).body.book_id;
  await mum.post(`/books/${book_id}/name-scanned`, { title: 'Our diary' });
  // Here the title is in small letters and in the evaluation, not in the name. `learns` ignores
  // case, so it notices either.
  const prompts = { page_prompts: [{ parts: [{ zh: 'Who is in our diary?' }] }] };
  db.run('UPDATE books SET insight = ? WHERE id = ?', JSON.stringify(prompts), book_id);

  // Claims the book by its id in a sync, as a shelf entry, a reading log and a plan, then asks in
  // four ways. The result names the ways whose answer contains the title.
  const learns = async (who: Person) => {
    const [child_id, id] = [randomUUID(), randomUUID()];
    const about = { id, book_id, child_id, deleted: 0 };
    const content = { days: [{ day: '1', books: [{ book_id }] }] };
    await who.sync({
      children: [{ id: child_id, name: 'Mia', deleted: 0 }],
      family_books: [about],
      reading_logs: [{ ...about, read_at: '2026-03-01 19:00:00' }],
      plans: [{ id, child_id, content, deleted: 0 }],
    });
    const { family } = (await who.get('/me')).body;
    const period = { child_id, date_from: '2026-03-01', date_to: '2026-03-02' };
    const told = {
      plan: (await who.post('/plan', { child_id })).body,
      statement: (await who.post('/statements', period)).body,
      synced: await who.sync({}, { since: 0 }),
      exported: shelfTable(db, family.id, 'en').file.toString(),
    };
    return Object.entries(told).flatMap(([way, answer]) =>
      /our diary/i.test(JSON.stringify(answer)) ? way : [],
    );
  };
  // The owner is the control: all four ways show her the title, so an empty list for the stranger
  // means that it was withheld.
  expect(await learns(mum)).toEqual(['plan', 'statement', 'synced', 'exported']);
  expect(await learns(stranger)).toEqual([]);
  await service.close();
});

test('whoever sends the id of another family’s book changes nothing of either', async () => {
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const stranger = await service.signIn('13800000002');
  const book_id = (await mum.post('/books/scan', { isbn: '9787999999994' })).body.book_id;
  const said = { title: 'Our diary' };
  await mum.post(`/books/${book_id}/name-scanned`, said);
  // Both families have a book of the same title, so only the id and the publisher tell the two
  // apart.
  const own = (await stranger.post('/books/adopt', { ...said, publisher: 'Theirs' })).body.book;
  await stranger.post(`/books/${own.id}/shelf`);
  await stranger.sync({ family_books: [{ id: randomUUID(), book_id, deleted: 0 }] });

  const { changes } = await stranger.sync({}, { since: 0 });
  const diaries = changes.books.filter(({ title }: CatalogueBook) => title === said.title);
  expect(diaries).toMatchObject([{ id: own.id, publisher: 'Theirs' }]);
  // Mum's book must not have taken the publisher from its namesake.
  const { book } = (await mum.get(`/books/${book_id}/preview`)).body;
  expect(book).toMatchObject({ ...said, publisher: null });
  await service.close();
});

test('the volumes that a family has typed in stay its own when their box becomes everybody’s', async () => {
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const box = unlistedEntries.find(({ sure }) => sure)!;
  const isbn = isbnOf(box)!;
  const { book_id } = (await mum.post('/books/scan', { isbn })).body;
  const volumes = ['Our diary, spring', 'Our diary, autumn'].map((title) => ({ title }));
  await mum.post(`/books/${book_id}/volumes/confirm`, { volumes });
  service.clock.now += 60_000;

  const sheet = utils.aoa_to_sheet([
    ['书名', 'ISBN'],
    [box.title, isbn],
  ]);
  const data_b64 = write({ SheetNames: ['1'], Sheets: { 1: sheet } }, { type: 'base64' });
  const importing = await service.signIn('13800000002');
  const { id } = (await importing.post('/import/parse', { filename: '1.xlsx', data_b64 })).body;
  const scanning = await service.signIn('13800000003');
  // The awaits run while the array is built, so the import is committed before the third family
  // scans.
  const asked = [
    [importing, [await importing.post(`/import/${id}/commit`)]],
    [
      scanning,
      [
        await scanning.post('/books/scan', { isbn }),
        await scanning.post(`/books/${book_id}/isbn-to-volume/check`),
      ],
    ],
  ] as const;
  for (const [stranger, answers] of asked) {
    const { changes } = await stranger.sync({}, { since: 0 });
    // Both strangers hold the very row that mum scanned, not a copy. That is why its typed volumes
    // could come along with it.
    expect(changes.family_books).toMatchObject([{ book_id }]);
    expect(JSON.stringify([answers, changes])).not.toContain('Our diary');
  }
  expect(JSON.stringify(await mum.sync({}, { since: 0 }))).toContain('Our diary, autumn');
  await service.close();
});

// `key` is a catalogue key or one of `theirs`, `found` and `own`. `same` is the catalogue's volume
// that replaces the first typed one, or null if the typed one stays.
test.each([
  ['the catalogue’s box', 'flaps', 'set', '谁躲在帽子里！', 'flap-hat'],
  ['a gift box', 'giggle-box', 'set', 'captain oat, and the soup sea', 'soup-sea'],
  ['one book to the catalogue', 'ducks', 'single', 'Our diary, spring', null],
  ['one book to another family', 'theirs', 'set', 'Our diary, spring', null],
  ['one book that others may scan', 'found', 'set', 'Our diary, spring', null],
  ['the family’s own copy', 'own', 'set', 'Our diary, spring', null],
])('a box whose volumes were typed in stays whole as %s', async (_, key, kind, first, same) => {
  const service = await testService();
  const [dad, mum] = [await service.signIn('13800000002'), await service.signIn('13800000001')];
  const scan = async (who: Person, isbn: string): Promise<string> =>
    (await who.post('/books/scan', { isbn })).body.book_id;
  const isbn = isbnOf(unlistedEntries.find(({ sure }) => sure)!)!;
  const theirs = await scan(dad, isbn);
  service.clock.now += 1000;
  const box = await scan(mum, isbn);
  const volumes = [first, 'Our diary, autumn'].map((title) => ({ title }));
  await mum.post(`/books/${box}/volumes/confirm`, { volumes });
  const named = ({ title }: { title: string }) => title === first;
  // Confirming volumes answers only with counts, so the id of the first one has to come from a
  // sync.
  const book_id = (await mum.sync()).changes.books.find(named).id;
  const reading = { id: randomUUID(), book_id, read_at: '2026-03-01 19:00:00', deleted: 0 };
  // This book belongs to the box only through `set_id`; the box isn't its parent. It has to move
  // along too.
  const filed = { id: randomUUID(), book_id: idOf('stone'), set_id: box, deleted: 0 };
  await mum.sync({ reading_logs: [reading], family_books: [filed] });

  const own = ['own', 'found'].includes(key) ? await scan(mum, '9787999999994') : null;
  const share = 'UPDATE books SET family_id = NULL WHERE id = ?';
  if (key === 'found') service.service.db.run(share, own);
  // For `ducks`, `own` is null and the target is the catalogue's book; for `found` and `own` it is
  // the second book that mum scanned.
  const into = own ?? (key === 'theirs' ? theirs : idOf(key));
  // For `theirs` nobody asks for the move: the box must end up there without a request to retire
  // it.
  if (into !== theirs) await mum.post(`/books/${box}/retire-into`, { into });
  service.clock.now += 60_000;
  const { changes } = await mum.sync({}, { since: 0 });
  const books = new Map<string, CatalogueBook>(
    changes.books.map((book: CatalogueBook) => [book.id, book]),
  );
  // Turns each row that is left into the id of its box: the set it is filed under, else its book's
  // parent, else the book itself.
  const sets = changes.family_books.flatMap(({ deleted, book_id: id, set_id }: PulledRow) =>
    deleted ? [] : (set_id ?? books.get(String(id))!.parent_id ?? id),
  );
  const { book: whole } = (await mum.get(`/books/${into}/preview`)).body;
  // Four rows, the box, its two volumes and the book filed under it, must all lead to one id.
  expect([sets.length, new Set(sets).size, whole.kind]).toEqual([4, 1, kind]);
  // The kind depends on who asks: the same id is a set for mum and still a single book for dad.
  if (into === theirs)
    expect((await dad.get(`/books/${into}/preview`)).body.book.kind).toBe('single');
  // The reading log follows its volume: to `flap-hat` in the first case, while with null it keeps
  // the typed volume's id.
  expect(changes.reading_logs).toMatchObject([{ book_id: same ? idOf(same) : book_id }]);
  await service.close();
});
