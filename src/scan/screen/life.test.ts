/*
 * Checks what happens when a scan page closes: that no delayed step hits the next page, and that
 * late scans still reach the outgoing batch.
 */
import { setTimeout as wait } from 'node:timers/promises';

import { waitFor } from '@testing-library/react-native';

import { pairChildDevice } from '@/api/session';
import { pendingShelfBatches } from '@/shelf/batches/outgoing';
import { syncFresh } from '@/sync';

import { ENTRIES, idOf, isbnOf } from '../../../service/catalogue/books';
import { openPhone } from '../../../tests/support/phone';
import { scanningFamily } from '../../../tests/support/scan-visit';
import { handleBarcode } from '../barcode/handle-barcode';
import { inVisit } from '../visit/visit';
import { pageInFront } from './life';

const family = scanningFamily();

// The order matters: `leave` resets `leaving`, so `covered` finds it false and starts no timer.
test('who goes back from a scanned book and scans again at once keeps the new page', async () => {
  const { visit, leave } = await family.open();
  const leaveStack = jest.fn();
  const covered = pageInFront(visit, leaveStack);
  visit.leaving = true;
  leave();
  covered();
  // Longer than the 600 ms after which `leaveStack` would run.
  await wait(700);
  expect(leaveStack).not.toHaveBeenCalled();
});

test('a child’s visit tells of what it scans up to the last moment, and not of a parent’s books', async () => {
  const mum = await openPhone(family.service);
  await mum.signIn('13800000001');
  await mum.syncs();
  const [mia] = await mum.children.listChildren();
  await mum.family.agreeChildDeviceConsent(mia!.id, '2026-11-05');
  await pairChildDevice((await mum.family.createChildPairCode(mia!.id)).code);
  await syncFresh();

  const { visit, scan, leave } = await family.open({ mode: 'inventory' });
  // Mum's book reaches this phone before the scan, so scanning it adds nothing new.
  await mum.shelf.ensureOnShelf(idOf('ducks'));
  await mum.syncs();
  await syncFresh();
  const isbn = (wanted: string) => isbnOf(ENTRIES.find(({ key }) => key === wanted)!);
  await scan(isbn('ducks'));
  visit.code.locked = false;
  // Not awaited, so that the page closes while this barcode is still being handled.
  void inVisit(visit, handleBarcode(visit, isbn('thunder')));
  leave();
  // The batch is written only after the remaining work, hence the polling. The match also fails if
  // 'ducks' or a second batch turns up.
  await waitFor(async () =>
    expect(await pendingShelfBatches()).toMatchObject([{ book_ids: [idOf('thunder')] }]),
  );
  mum.close();
});
