import { randomUUID } from 'node:crypto';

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
