/*
 * Runs remote themes through adoption, the hook and the kept version, with picture fetching mocked
 * so that a test decides when and whether pictures arrive. The themes live in module state that
 * the tests share, which is why they are wiped before each one. The last test feeds raw values
 * straight to `toTheme`.
 */
import { act, renderHook } from '@testing-library/react-native';

import { type HomeDecor } from '@/api/wire/sync';
import { tellLocalScopeWiped } from '@/lib/scope';
import { prefetchImages } from '@/platform/image-cache';
import { kvGet, kvSet } from '@/store/kv';

import { toTheme } from './remote-theme';
import { adoptHomeDecor, decorVer, useRemoteDecor } from './remote-themes';

jest.mock('@/platform/image-cache', () => ({ prefetchImages: jest.fn(async () => true) }));
const fetched = jest.mocked(prefetchImages);

const moon = {
  id: 'moon',
  src: '/covers/moon.webp',
  anchor: 'screenTop',
  slot: 'back',
  edge: 'left',
  aspect: 1,
  w: 120,
};
const set = (ver: string, ...layers: object[]): HomeDecor => ({
  ver,
  themes: [{ id: 'night', layers }],
});

beforeAll(() => kvSet('server_url', 'https://family.test/api'));
beforeEach(async () => {
  // The wipe also forgets the finished load, so the next call reads the key again and must find it
  // empty.
  tellLocalScopeWiped();
  await kvSet('home_decor', '');
  fetched.mockClear();
});

const shown = () => renderHook(useRemoteDecor).result;
const adopt = (value: HomeDecor | null | undefined) => act(() => adoptHomeDecor(value));

test('a theme shows once its pictures are here, and goes when the service says so', async () => {
  const themes = shown();
  let arrive = (_: boolean) => {};
  fetched.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)));
  const adopting = adoptHomeDecor(set('1', moon));
  // Long enough for the adoption to reach the fetch, which then hangs until `arrive` is called.
  await act(() => new Promise((resolve) => setTimeout(resolve, 20)));
  expect(themes.current).toEqual([]);
  await act(async () => {
    arrive(true);
    await adopting;
  });
  expect(themes.current).toMatchObject([{ id: 'remote:night', priority: 1, pillsDock: 'ring' }]);
  expect(await decorVer()).toBe('1');

  // Undefined returns at once, and version 1 again finds a theme already showing, so neither
  // fetches and the count stays 1.
  await adopt(undefined);
  await adopt(set('1', moon));
  expect(fetched).toHaveBeenCalledTimes(1);
  expect(themes.current).toHaveLength(1);

  await adopt(null);
  expect(themes.current).toEqual([]);
  expect(await kvGet('home_decor')).toBe('');
});

test('pictures that could not be fetched get another chance with the next sync', async () => {
  const themes = shown();
  // The rejection counts as false, so the theme stays hidden while version 1 is stored. Sending
  // version 1 again prepares it anew, because nothing is ready.
  fetched.mockRejectedValueOnce(new Error('offline'));
  await adopt(set('1', moon));
  expect(themes.current).toEqual([]);
  await adopt(set('1', moon));
  expect(themes.current).toHaveLength(1);
});

test('another family sees nothing of it, even when its pictures arrive late', async () => {
  const themes = shown();
  let arrive = (_: boolean) => {};
  fetched.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)));
  const adopting = adoptHomeDecor(set('1', moon));
  await act(() => new Promise((resolve) => setTimeout(resolve, 20)));
  await kvSet('home_decor', '');
  await act(async () => {
    // The wipe has to come before the pictures: it raises the generation, so the waiting `prepare`
    // finds its turn outdated and shows nothing.
    tellLocalScopeWiped();
    arrive(true);
    await adopting;
  });
  expect(themes.current).toEqual([]);
  expect(await decorVer()).toBeNull();
});

test('what makes no sense in a theme is left out, and the rest is used', () => {
  const layers = (...sent: unknown[]) => toTheme({ id: 7, layers: sent })?.layers ?? null;
  expect(toTheme('night')).toBeNull();
  expect(toTheme({ id: 7, layers: { moon } })).toBeNull();
  // Each case spoils one field of the only layer. With no layer left, the whole theme is null.
  for (const wrong of [
    { src: 'https://elsewhere.test/moon.webp' },
    { dark_src: 'file:///moon.webp' },
    { edge: undefined },
    { aspect: 0 },
    { w: '120' },
    { slot: 'everywhere' },
  ]) {
    expect(layers({ ...moon, ...wrong })).toBeNull();
  }
  expect(layers(null, { ...moon, x: '12' })).toMatchObject([{ id: 'moon', x: 0 }]);
  expect(layers({ ...moon, anchor: 'ring', edge: undefined })).toHaveLength(1);
  expect(layers({ ...moon, id: '', href: 'app:wishlist' })).toMatchObject([{ tapRef: undefined }]);
  expect(layers({ ...moon, href: 'app:wishlist' })).toMatchObject([
    { tapRef: { decor: '7', layer: 'moon' } },
  ]);
  // `toMatchObject` compares arrays whole, so 'May' must be gone from `months`.
  const schedule = { months: [4, 'May'], days: ['01-01', '02-01'], hours: ['1', '2', '3'] };
  expect(layers({ ...moon, schedule })).toMatchObject([{ schedule: { months: [4] } }]);
});
