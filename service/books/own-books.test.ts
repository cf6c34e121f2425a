import { randomUUID } from 'node:crypto';

import { utils, write } from '@e965/xlsx';

import { isbnOf } from '../catalogue/books';
import { elsewhere } from '../catalogue/elsewhere';
import { shelfTable } from '../export/shelf-table';
import { type Person, testService } from '../test-client';

test('whoever knows the id of another family’s own book learns nothing of it', async () => {
  const service = await testService();
  const { db } = service.service;
  const mum = await service.signIn('13800000001');
  const stranger = await service.signIn('13800000002');
  const book_id = (await mum.post('/books/scan', { isbn: '9787999999994' })).body.book_id;
  await mum.post(`/books/${book_id}/name-scanned`, { title: 'Our diary' });
  const prompts = { page_prompts: [{ parts: [{ zh: 'Who is in our diary?' }] }] };
  db.run('UPDATE books SET insight = ? WHERE id = ?', JSON.stringify(prompts), book_id);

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
  expect(await learns(mum)).toEqual(['plan', 'statement', 'synced', 'exported']);
  expect(await learns(stranger)).toEqual([]);
  await service.close();
});

test('the volumes that a family has typed in stay its own when their box becomes everybody’s', async () => {
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const box = elsewhere.find(({ sure }) => sure)!;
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
    expect(changes.family_books).toMatchObject([{ book_id }]);
    expect(JSON.stringify([answers, changes])).not.toContain('Our diary');
  }
  expect(JSON.stringify(await mum.sync({}, { since: 0 }))).toContain('Our diary, autumn');
  await service.close();
});
