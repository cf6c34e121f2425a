/*
 * Checks the sync label against a fixed clock, with each case overriding parts of an idle state.
 */
import { strings } from '@/strings';

import { setClock } from '../../../tests/support/clock';
import { syncStatusLabel } from './sync-status';

const now = '2026-03-02T10:00:00.000Z';
const idle = {
  running: false,
  catchingUp: false,
  lastSyncedAt: null,
  pendingCount: 0,
  error: null,
};
/**
 * A negative `ms` gives a time ahead of the clock.
 */
const ago = (ms: number) => ({ lastSyncedAt: new Date(Date.parse(now) - ms).toISOString() });

// Early rows pin precedence: running, error, pending, then age. 89,999 ms rounds to 1 minute,
// 90,000 to 2.
test.each([
  [{ running: true, error: 'offline', pendingCount: 2 }, 'Syncing…'],
  [{ error: 'offline', pendingCount: 2 }, 'Last sync failed'],
  [{ pendingCount: 2, ...ago(0) }, '2 to upload'],
  [{}, '—'],
  [ago(-60_000), 'Just synced'],
  [ago(89_999), 'Just synced'],
  [ago(90_000), 'Synced 2 min ago'],
  [ago(3_599_999), 'Synced 60 min ago'],
])('sync status %j', (state, label) => {
  setClock(now);
  expect(syncStatusLabel({ ...idle, ...state }, strings('en'))).toBe(label);
});
