import { coverPhoto } from '../../../tests/support/photos';
import { type Person, testService } from '../../test-client';
import { getBook, insertBook } from '../catalogue';

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
let stranger: Person;
/** A real book: nobody has evaluated it, and its title came in Latin letters. */
let book: string;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  stranger = await service.signIn('13800000002');
  const isbn = '9787533255619';
  const { id } = insertBook(service.service, { title: 'Hao e de mao mao chong', isbn });
  book = `/books/${id}`;
  await mum.post(`${book}/shelf`);
});
afterEach(() => service.close());

const now = () => getBook(service.service.db, book.slice(7))!;

/** What became of it, the newest first. */
async function answers(kind: 'reports' | 'proposals' | 'complaints') {
  service.clock.now += 6 * 60_000;
  return (await mum.get('/me/reports')).body[kind].map((one: any) => one.outcome ?? one.status);
}

test('“fixed” is what has changed, and nobody renames another family’s book', async () => {
  const wrong = { reason: 'mismatch', proposed_title: '好饿的毛毛虫', proposed_author: '卡尔' };
  await mum.post(`${book}/report`, wrong);
  await mum.post(`${book}/report`, { reason: 'score', note: 'Too low' });
  expect(await answers('reports')).toEqual(['dismissed', 'resolved']);
  expect(now()).toMatchObject({ title: '好饿的毛毛虫', author: '卡尔' });

  await stranger.post(`${book}/shelf`);
  await mum.post(`${book}/report`, { ...wrong, proposed_title: 'Ours' });
  const values = { title: 'Ours', author: 'Us', producer: '信谊', language_of_text: 'zh' };
  await mum.post(`${book}/proposals`, { values });
  expect(await answers('proposals')).toEqual(['rejected', 'rejected', 'adopted', 'adopted']);
  expect((await answers('reports'))[0]).toBe('dismissed');
  const { changes } = await stranger.sync();
  const named = { title: '好饿的毛毛虫', author: '卡尔', producer: '信谊' };
  expect(changes.books).toContainEqual(expect.objectContaining(named));
  // In what language it is, each family says of its own copy.
  expect(changes.family_book_facts).toBeUndefined();
  const said = { field: 'language_of_text', value: 'zh' };
  expect((await mum.sync()).changes.family_book_facts).toMatchObject([{}, said]);
});

test('a book that nobody has judged is not called one for adults', async () => {
  await mum.post(`${book}/complaints`, { kind: 'book', reason: 'unsuitable' });
  expect(await answers('complaints')).toEqual(['ok']);
  service.service.db.run(`UPDATE books SET audience = 'adult' WHERE id = ?`, now().id);
  await mum.post(`${book}/complaints`, { kind: 'book', reason: 'other' });
  expect(await answers('complaints')).toEqual(['violation', 'ok']);
});

test('who reports a wrong cover hears that it stays', async () => {
  await mum.post(`${book}/report`, { reason: 'cover_wrong' });
  expect(await answers('reports')).toEqual(['dismissed']);
  const { title, id: book_id } = now();
  const kept = { outcome: 'kept', photo: false, title, book_id };
  expect((await mum.sync()).cover_updates).toMatchObject([kept]);
});

test('a real page that looks like an invented cover isn’t called another book, and nobody waits for an answer', async () => {
  const evidence_images_base64 = [await coverPhoto('thunder')];
  const sent = { read_all: true, evidence_images_base64 };
  const { scan_id } = (await mum.post(`${book}/proposals`, sent)).body;
  service.clock.now += 60_000;
  const { body } = await mum.get(`${book}/proposal-scans/${scan_id}`);
  expect(body).toEqual({ status: 'done', outcome: 'unread' });
});
