/*
 * Runs the naming of a scanned book against a test service, for the case where the book gets a
 * title from elsewhere first.
 */
import { wipeLocalScope } from '@/api/scope';
import { resolveScannedIsbn } from '@/jobs/scanned-isbn';
import { strings } from '@/strings';
import { waitForSyncIdle } from '@/sync';

import { updateBook } from '../../../service/books/catalogue';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { told } from '../../../tests/support/told';
import { type BookPage } from '../page/book-page';
import { nameBook } from './name-prompt';

test('a title that somebody else was quicker with isn’t said to be saved', async () => {
  const t = strings('zh');
  const service = await serviceForTest();
  await signIn(service);
  const { bookId: id } = await resolveScannedIsbn('9799900000018');
  // Written straight into the service's database, while the page passed to `nameBook` below still
  // has an empty title.
  updateBook(service.service.db, id, { title: '灯船' });
  await nameBook({ id, onShelf: true, t, book: { title: '' } } as BookPage, '爸爸起的名字');
  const [title, detail] = (await told()).at(-1)!;
  expect([title, detail]).toEqual([t.serverErrors.already_named, '《灯船》']);
  // Syncing must come to rest before its local data is wiped and the service closes.
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});
