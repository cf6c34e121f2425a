/*
 * Checks `mayCapture` row by row for a child, and each row's parameters once more for a parent.
 */
import { type CaptureParams, mayCapture } from './capture-rules';

const perms = { log: true, inventory: false, plan: false, invite: false };

test.each<[CaptureParams, boolean, boolean]>([
  [{}, false, true],
  [{ mode: 'read', shoot: 'cover' }, false, true],
  [{ mode: 'lookup' }, false, true],
  [{ mode: 'read', shoot: 'location' }, true, false],
  [{ mode: 'inventory' }, false, false],
  [{ mode: 'inventory' }, true, true],
  [{ mode: 'checkin' }, true, false],
])('a child may scan %j, with the shelf open: %s', (params, inventory, allowed) => {
  expect(mayCapture({ isChild: true, perms: { ...perms, inventory } }, params)).toBe(allowed);
  // `perms` has `inventory: false` here, yet the parent passes: the rights only count once
  // `isChild` is true.
  expect(mayCapture({ isChild: false, perms }, params)).toBe(true);
});
