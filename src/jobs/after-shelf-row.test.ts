/*
 * Checks `afterShelfRowLands` against the test service with three waiters: one whose row comes
 * late, one whose book gets another id, and one whose row comes after its checks have run out.
 */
import { ensureOnShelf } from '@/store/shelf';
import { syncFresh, tellRenamedBooks } from '@/sync';

import { serviceForTest } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { afterShelfRowLands } from './after-shelf-row';

test('acts once when the shelf row has come, and gives up on one that never does', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const acted: string[] = [];
  const awaitRow = (bookId: string) =>
    void afterShelfRowLands(bookId, async () => void acted.push(bookId));
  awaitRow('late');
  awaitRow('never');
  awaitRow('nameless');
  await syncFresh();
  await ensureOnShelf('late');
  // The service has found out which book this is: one that the family has under another id.
  tellRenamedBooks([{ from: 'nameless', to: 'known' }]);
  await ensureOnShelf('known');
  // Six syncs are more than the five checks a waiter makes, so the waiter for `never` has given up
  // before its row comes.
  for (let pass = 0; pass < 6; pass++) await syncFresh();
  await ensureOnShelf('never');
  await syncFresh();
  expect(acted).toEqual(['late', 'nameless']);
  await service.close();
});
