/*
 * Checks what the shelf's view settings keep over a restart and when exceptions for single sets
 * are dropped. The module reads the store once and then holds its state in memory, so a restart
 * means loading a fresh copy over the same store. Each test writes the record first and so doesn't
 * depend on the other.
 */
import { kvGet, kvSet } from '@/store/kv';

import type * as Settings from './view-settings';

/** The module as the next start of the app finds it. */
async function afterRestart(): Promise<typeof Settings> {
  // Writes are made in turn, so once this one is done, all earlier ones are done, too.
  await kvSet('closed', '');
  let settings!: typeof Settings;
  jest.isolateModules(() => {
    // The isolated copy would otherwise load a store module of its own.
    jest.doMock('@/store/kv', () => ({ kvGet, kvSet }));
    settings = jest.requireActual('./view-settings');
  });
  settings.getShelfView();
  // The call above only starts the reading; this later read of the same key gives it time to
  // finish.
  await kvGet('shelf_view');
  return settings;
}

test('what an older or foreign record has right is kept', async () => {
  const overrides = { x: 'spread', y: 'fold', z: 'open' };
  await kvSet(
    'shelf_view',
    JSON.stringify({ order: 'alpha', layout: 'tiles', sets: 'spread', overrides }),
  );
  // Unknown values fall back to the defaults. Of the exceptions, `x` only repeats `sets` and `z`
  // has no known mode, so `y` alone stays.
  expect((await afterRestart()).getShelfView()).toEqual({
    order: 'recent',
    layout: 'grid',
    sets: 'spread',
    overrides: { y: 'fold' },
  });

  await kvSet('shelf_view', '{"order":');
  const settings = await afterRestart();
  expect(settings.isDefaultView(settings.getShelfView())).toBe(true);
});

test('exceptions keep what they show when the rule for all sets changes', async () => {
  await kvSet('shelf_view', '');
  const settings = await afterRestart();
  const { getShelfView, setModeFor, setSetMode } = settings;
  setSetMode('a', 'spread');
  expect(setModeFor(getShelfView(), 'a')).toBe('spread');
  expect(settings.isDefaultView(getShelfView())).toBe(false);
  expect(settings.isDefaultView(getShelfView(), ['b'])).toBe(true);

  settings.setSetsDefault('spread');
  // 'spread' for set `a` now says the same as the rule, so it is no longer an exception.
  expect(getShelfView()).toMatchObject({ sets: 'spread', overrides: {} });
  setSetMode('b', 'fold');
  setSetMode('b', 'spread');
  expect(getShelfView().overrides).toEqual({});

  settings.setShelfOrder('title');
  expect((await afterRestart()).getShelfView()).toEqual(getShelfView());
});
