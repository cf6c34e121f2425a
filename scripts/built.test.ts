/*
 * Checks what counts as a change of packages, for the hash of `sourceOf` and for `isInstalled`. A
 * spy on `readFileSync` answers for npm's lists alone. Whatever else `sourceOf` reads comes from
 * the disk, so two hashes in a test differ only through the packages in the list.
 */
import fs from 'node:fs';

import { isInstalled, sourceOf } from './built';

/**
 * Taken before the spy is set, since the spy would otherwise call itself without end.
 */
const read = fs.readFileSync;
const EXPO = { version: '57', integrity: 'sha512-expo' };

/** From now on, npm's lists name these packages: by the list's file. */
const list = (lists: Record<string, object>) =>
  jest
    .spyOn(fs, 'readFileSync')
    .mockImplementation((path, options) =>
      lists[String(path)] ? JSON.stringify({ packages: lists[String(path)] }) : read(path, options),
    );
const INSTALLED = 'node_modules/.package-lock.json';

/** The hash of what the app is built from, if npm has noted these packages as installed. */
function sourceWith(packages: object): string {
  list({ [INSTALLED]: packages });
  return sourceOf({});
}

test('the app is built anew once its packages are, not for what another npm, system or test needs', () => {
  const built = sourceWith({ 'node_modules/expo': EXPO });
  const later = { ...EXPO, integrity: 'sha512-later' };
  expect(sourceWith({ 'node_modules/expo': later })).not.toBe(built);
  // Each entry differs in something that `packagesIn` drops: a field other than the integrity, or
  // a package marked optional, dev or devOptional.
  const others = {
    'node_modules/expo': { ...EXPO, license: 'MIT' },
    'node_modules/fsevents': { integrity: 'sha512-mac', optional: true, os: ['darwin'] },
    'node_modules/eslint': { integrity: 'sha512-lint', dev: true },
    'node_modules/jest': { integrity: 'sha512-jest', devOptional: true },
  };
  expect(sourceWith(others)).toBe(built);
});

test.each([
  ['as it asks for them', { 'node_modules/expo': { ...EXPO, license: 'MIT' } }, true],
  ['of an earlier version', { 'node_modules/expo': { ...EXPO, integrity: 'sha512-old' } }, false],
  ['without a new one', {}, false],
])('npm start knows packages that are installed %s', (_, installed, isRight) => {
  // Only expo has to be there: fsevents is optional and eslint is dev, so the first case is right
  // without them. In the last case expo has no integrity to compare, which counts as not
  // installed.
  const asked = {
    '': { name: 'wrenfold' },
    'node_modules/expo': EXPO,
    'node_modules/fsevents': { integrity: 'sha512-mac', optional: true, os: ['darwin'] },
    'node_modules/eslint': { integrity: 'sha512-lint', dev: true },
  };
  list({ 'package-lock.json': asked, [INSTALLED]: installed });
  expect(isInstalled()).toBe(isRight);
});
