/*
 * Runs the shelf export through the service's routes, once with a fake mail transport and once
 * with just an outbox folder. The first test fills a shelf by sync, reads the mailed spreadsheet
 * back, then uses up the quota and moves the clock on until it is free again. The second shows
 * that a refused request leaves a file behind but takes nothing from the quota.
 */
import { mkdtempSync, readdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { read, utils } from '@e965/xlsx';

import { idOf } from '../catalogue/books';
import { testService } from '../test-client';

test('a family has its shelf sent twice in 30 days, and a failure counts for nothing', async () => {
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const neighbour = await service.signIn('13800000002');
  for (const who of [mum, neighbour]) await who.post(`/books/${idOf('slow-train')}/shelf`);
  // A spot on the bookcase's second photo.
  const places = [
    { id: 'hall', name: 'Hall', role: 'shelf' },
    { id: 'second', name: '', role: 'photo', parent_id: 'hall' },
    { id: 'top', name: 'Top', role: 'spot', parent_id: 'second' },
    { id: 'library', name: 'Library', kind: 'lender' },
  ];
  const shelved = { id: 'train', book_id: idOf('slow-train'), location_id: 'top' };
  // The other three volumes of the set come home with it.
  const set = { id: 'set', book_id: idOf('garden'), location_id: 'library' };
  // The volume names no location of its own, yet its line is expected to show the lender of its
  // set.
  const volume = { id: 'volume', book_id: idOf('garden-spring') };
  const { book: real } = (await mum.post('/books/adopt', { title: 'Owl Babies' })).body;
  const { book: own } = (await mum.post('/books/adopt', { title: 'Das kleine Ich' })).body;
  const off = (id: string, away_reason?: string) => ({
    id,
    book_id: idOf(id),
    deleted: 1,
    away_reason,
  });
  // Only the two rows with a reason are expected as away; the deleted one without a reason appears
  // neither in the count nor in the table.
  const left = [off('ducks', 'given'), off('moss', 'lost'), off('thunder')];
  const atHome = [shelved, set, volume, ...[real, own].map(({ id }) => ({ id, book_id: id }))];
  const shelf = [...atHome, ...left];
  const german = { id: 'german', book_id: own.id, field: 'language_of_text', value: 'de' };
  const reading_logs = ['2026-03-01', '2026-01-31'].map((day) => ({
    id: day,
    book_id: shelved.book_id,
    read_at: `${day} 19:00:00`,
  }));
  const family_book_facts = [german];
  await mum.sync({ book_locations: places, family_books: shelf, family_book_facts, reading_logs });
  const send = () => mum.post('/export/shelf', { email: 'mum@example.org' });

  // No mail server is set yet, so this request is refused and its row in `exports` is deleted
  // again. That is why the next one still leaves 1 remaining.
  expect((await send()).status).toBe(503);
  const letters: { attachments: { content: Buffer }[] }[] = [];
  const sendMail = async (letter: (typeof letters)[0]) => void letters.push(letter);
  // The route reads `service.mail` on each request, so this counts from the next call on.
  // `Object.assign` accepts an object that has just the one method of a transporter.
  Object.assign(service.service, { mail: { sendMail } });
  // The 7 books are the single one, the four volumes of the set and the two adopted ones.
  const sent = (await send()).body;
  // The set has a line of its own in the table, but isn't another book.
  expect(sent).toMatchObject({ shelf: 7, away: 2, remaining: 1, email: 'mum@example.org' });
  expect((await mum.get('/me')).body.overview.shelf).toBe(7);
  const { Sheets } = read(letters[0].attachments[0].content);
  const [book, ...others] = utils.sheet_to_json<Record<string, string>>(Object.values(Sheets)[0]);
  expect(book).toMatchObject({
    ISBN: expect.stringMatching(/^\d{13}$/),
    放在哪: 'Hall · Top',
    打卡几次: 2,
    最近一次打卡: '2026-03-01',
  });
  // Five lines belong to the borrowed set: its own and one for each volume. The two adopted books
  // stand among them, and the two books that are away come last.
  expect(others.map((line) => line['借自'])).toEqual(
    'Library,Library,,,Library,Library,Library,,'.split(','),
  );
  // Nobody has evaluated these two books. The title tells the language of one, the family that of
  // the other.
  expect(others.slice(2, 4).map((line) => line['语言'])).toEqual(['英文', '德语']);
  expect(others.map((line) => line['状态'])).toEqual([
    ...Array(7).fill('在架'),
    '已下架',
    '已下架',
  ]);

  await send();
  // This is the third export that could count, one more than the window allows.
  expect(await send()).toMatchObject({ status: 429, body: { code: 'export_limit' } });
  // After 31 days both exports lie outside the window of 30, so both are free again.
  service.clock.now += 31 * 86_400_000;
  expect((await mum.get('/export/shelf')).body.remaining).toBe(2);
  await service.close();
});

test('without a mail server a family hears so, and its table waits for whoever runs the service', async () => {
  const service = await testService({ dev: false });
  const folder = mkdtempSync(join(tmpdir(), 'export-'));
  service.service.outbox = folder;
  const email = 'mum@example.org';
  const { token } = (await service.call('/auth/register', { email, password: 'Kpt70419' })).body;
  // Three requests are more than the quota of two, but none gets `export_limit`, because each
  // refusal takes its row out again.
  for (let n = 0; n < 3; n++) {
    const { body } = await service.call('/export/shelf', { email }, token);
    expect(body.code).toBe('no_mail_server');
  }
  // The file name depends on the family alone, so each attempt overwrites the file before it.
  expect(readdirSync(folder)).toHaveLength(1);
  const quota = await service.call('/export/shelf', undefined, token, 'GET');
  expect(quota.body.remaining).toBe(2);
  await service.close();
});
