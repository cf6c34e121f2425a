import { mkdtempSync, readdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { readFile, utils } from '@e965/xlsx';

import { idOf } from '../catalogue/books';
import { testService } from '../test-client';

test('a family has its shelf sent twice in 30 days, and a failure counts for nothing', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'export-'));
  const service = await testService();
  const mum = await service.signIn('13800000001');
  const neighbour = await service.signIn('13800000002');
  for (const who of [mum, neighbour]) await who.post(`/books/${idOf('slow-train')}/shelf`);
  const send = () => mum.post('/export/shelf', { email: 'mum@example.org' });

  expect((await send()).status).toBe(503);
  service.service.outbox = folder;
  const sent = (await send()).body;
  expect(sent).toMatchObject({ shelf: 1, away: 0, remaining: 1, email: 'mum@example.org' });
  const { Sheets } = readFile(join(folder, readdirSync(folder)[0]));
  const [head, book] = utils.sheet_to_json<string[]>(Object.values(Sheets)[0], { header: 1 });
  expect(head).toHaveLength(11);
  expect(book[3]).toMatch(/^\d{13}$/);

  await send();
  expect(await send()).toMatchObject({ status: 429, body: { code: 'export_limit' } });
  service.clock.now += 31 * 86_400_000;
  expect((await mum.get('/export/shelf')).body.remaining).toBe(2);
  await service.close();
});
