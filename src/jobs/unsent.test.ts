/*
 * Checks what `countUnsent` counts as lost with the phone's data: each case makes one kind of
 * entry, reads the count, wipes the data and expects 0. The last test has `resetLocalScope` meet
 * an entry that is written just after the count.
 */
import { countUnsentSlot, resetLocalScope, wipeLocalScope } from '@/api/scope';
import { getDb } from '@/store/db';
import { saveLocalPhoto } from '@/store/location-photos';
import { addReadingLog } from '@/store/reading-logs';

import { watchIdentify } from './identify-watch';
import { keepPages } from './kept-pages';
import { oweReading } from './owed-readings';
import { submitReport } from './report-outbox';
import { addPendingPickDraft } from './scan-drafts';
import { countUnsent } from './unsent';

const report = () => submitReport('', '', { kind: 'feedback', body: 'Hello', photos: [] });
/**
 * Without `written` this draft counts 0; the case that adds `written: false` counts 1.
 */
const pick = { holderId: 'bear', isbn: '978', logIds: [], shelfWasNew: false };

// Counts go by entry, not by content: two images kept for one book make 1.
test.each<[string, number, () => Promise<unknown>]>([
  ['a reading', 1, () => addReadingLog('bear', null)],
  ['a reading of a book without a name', 1, () => oweReading('bear', { intent: 'checkin' })],
  ['a report', 1, report],
  ['pages', 1, () => keepPages({ bookId: 'bear', title: 'Bear', images: ['a', 'b'] })],
  ['a place’s picture', 1, async () => saveLocalPhoto(await getDb(), 'hall', 'QUJD')],
  ['a scan that waits for an answer', 1, () => addPendingPickDraft({ ...pick, written: false })],
  ['a question about what is written', 0, () => addPendingPickDraft(pick)],
  ['what the service is doing', 0, () => watchIdentify('bear')],
])('before the family’s data goes, %s counts %i', async (_, count, happen) => {
  await happen();
  expect(await countUnsent()).toBe(count);
  await wipeLocalScope();
  expect(await countUnsent()).toBe(0);
});

test('a report that is written after all was counted stays, unless its loss was agreed to', async () => {
  const late = [report];
  // The report is written after the count is taken, so the caller hears 0 while one exists.
  // `splice(0)` empties `late`, so a second count writes nothing more.
  countUnsentSlot.fill(async () => {
    const count = await countUnsent();
    for (const write of late.splice(0)) await write();
    return count!;
  });
  expect(await resetLocalScope(0)).toBe(false);
  expect(await countUnsent()).toBe(1);
});
