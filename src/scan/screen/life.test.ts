import { setTimeout as wait } from 'node:timers/promises';

import { scanningFamily } from '../../../tests/support/scan-visit';
import { pageInFront } from './life';

const family = scanningFamily();

test('who goes back from a scanned book and scans again at once keeps the new page', async () => {
  const { visit, leave } = await family.open();
  const leaveStack = jest.fn();
  const covered = pageInFront(visit, leaveStack);
  visit.leaving = true;
  leave();
  covered();
  await wait(700);
  expect(leaveStack).not.toHaveBeenCalled();
});
