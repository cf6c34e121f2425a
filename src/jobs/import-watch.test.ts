/*
 * Takes a spreadsheet import through an outage, a first answer and its end, against a test
 * service. Two listeners, added once for the whole run, collect what the watcher reports: `left`
 * holds the newest counts, `ended` gathers finished imports. Each step awaits `resumeImportWatch`,
 * which includes a first tick, so nothing here has to wait for the timer.
 */
import { commitImport, parseImport } from '@/api/imports';
import { wipeLocalScope } from '@/api/scope';
import { kvGet } from '@/store/kv';
import { waitForSyncIdle } from '@/sync';

import { ENTRIES, isbnOf } from '../../service/catalogue/books';
import { unlistedEntries } from '../../service/catalogue/unlisted-entries';
import { setClock } from '../../tests/support/clock';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import {
  type ImportDone,
  onImportDone,
  resumeImportWatch,
  subscribeImports,
  watchImport,
} from './import-watch';

let service: TestService;
const ended: ImportDone[] = [];
let left: number[] = [];
onImportDone((done) => ended.push(done));
subscribeImports(({ running }) => (left = running.map((one) => one.left)));

beforeEach(async () => {
  setClock('2026-03-02T10:00:00');
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
});
afterEach(async () => {
  service.between = null;
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});

test('an import is followed until the service has looked all books up, and reported once', async () => {
  const books = [ENTRIES[0]!, unlistedEntries[0]!].map((book) => `"${book.title}",${isbnOf(book)}`);
  const table = Buffer.from(['书名,ISBN', ...books, '书,12'].join('\n'));
  const { id } = await parseImport('list.csv', table.toString('base64'));
  const { status, counts } = await commitImport(id);
  expect([status, counts.lookup]).toEqual(['running', 1]);
  await watchImport(id, 5);
  await watchImport('deleted', 1);

  // A failed request says nothing about an import, so both entries stay and keep the counts given
  // above.
  service.between = () => Promise.reject(new Error('offline'));
  await resumeImportWatch();
  expect(left).toEqual([5, 1]);
  service.between = null;
  // The service doesn't know `deleted`, which is dropped without a report. The other count falls
  // from 5 to 1.
  await resumeImportWatch();
  expect([left, await kvGet('import.watch')]).toEqual([[1], `["${id}"]`]);

  setClock('2026-03-02T10:01:00');
  await resumeImportWatch();
  // The list is empty by now, so this tick asks nothing and `ended` keeps its single entry.
  await resumeImportWatch();
  expect(ended).toEqual([{ id, shelved: 2, check: 0 }]);
  expect(left).toEqual([]);
});
