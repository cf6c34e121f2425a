/*
 * Counts the loads that `reloadIfChanged` starts as data and clock change. The tests share one
 * `reloadsOf` and its counter, so later ones compare with the count they find.
 */
import { kvSet } from '@/store/kv';

import { setClock } from '../../../tests/support/clock';
import { insert } from '../../../tests/support/rows';
import { reloadsOf } from './reloads';

let loads = 0;
let fails = false;
const { reloadIfChanged } = reloadsOf(async () => {
  loads += 1;
  await Promise.resolve();
  if (fails) throw new Error('no database');
});
const settled = () => new Promise((resolve) => setTimeout(resolve, 5));
const addChild = (id: string) => insert('children', { id, name: id });

test('a burst of changes is read once, and nothing is read twice', async () => {
  await addChild('a');
  reloadIfChanged();
  await addChild('b');
  reloadIfChanged();
  reloadIfChanged();
  await settled();
  const first = loads;
  expect(first).toBeGreaterThan(0);
  // Two writes cause at most two loads. It is one if the first load starts after both, as the
  // queued second then finds its revision loaded.
  expect(first).toBeLessThanOrEqual(2);

  await kvSet('anything', 'else');
  reloadIfChanged();
  await settled();
  expect(loads).toBe(first);
});

test('the week goes on though nobody has written anything', async () => {
  setClock('2026-06-07T22:00:00');
  reloadIfChanged();
  await settled();
  const before = loads;
  // The date alone makes a new revision, and the second call finds it already requested.
  setClock('2026-06-08T07:00:00');
  reloadIfChanged();
  reloadIfChanged();
  await settled();
  expect(loads).toBe(before + 1);
});

test('after a failed load the next look at the tab tries again', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  await addChild('c');
  fails = true;
  reloadIfChanged();
  await settled();
  fails = false;
  // Failed loads count too, so this is read after the failure, which has cleared `requested` and
  // so lets the same revision through.
  const before = loads;
  reloadIfChanged();
  await settled();
  expect(loads).toBe(before + 1);
  expect(warn).toHaveBeenCalled();
});
