/*
 * One warning is followed from a parent's report to the preview of a second service that opens the
 * same data file. That shows that it is kept on disk and not just in memory.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { localizedInsight, normalizeInsight } from '@/lib/insight';

import { idOf } from '../catalogue/books';
import { testService } from '../test-client';

test('a parent’s warning joins the notes in each language, and outlasts a restart', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'warnings-'));
  const data = join(folder, 'data.db');
  const first = await testService({ data });
  const book = `/books/${idOf('winter-bees')}`;
  const mum = await first.signIn('13800000001');
  await mum.post(`${book}/report`, {
    reason: 'content_note',
    note: 'Somebody lies',
    proposed_tag: 'values',
    proposed_how: 'text_only',
    proposed_scope: 'single_scene',
    proposed_where: 'Page 9',
  });
  // Six minutes are skipped so that the report's waiting time is over, and the second service
  // starts at that same moment.
  const now = first.clock.now + 6 * 60_000;
  first.clock.now = now;
  await mum.get(`${book}/preview`);
  await first.close();

  const second = await testService({ data, now: () => now });
  // The token comes from the first service, so the sign-in must outlast the restart as well.
  const { body } = await second.call(`${book}/preview`, undefined, mum.token, 'GET');
  const insight = normalizeInsight(body.book.insight)!;
  // Order matters here: the catalogue's own note stays first and the parent's warning follows it.
  expect(localizedInsight(insight, 'en').content_notes).toMatchObject([
    { source: 'publisher', evidence: expect.stringMatching(/^[A-Z][a-z]/) },
    {
      tag: 'values',
      how: 'text_only',
      scope: 'single_scene',
      where: 'Page 9',
      evidence: 'Somebody lies',
    },
  ]);
  await second.close();
  rmSync(folder, { recursive: true });
});
