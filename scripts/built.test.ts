import fs from 'node:fs';

import { sourceOf } from './built';

const read = fs.readFileSync;
const EXPO = { version: '57', integrity: 'sha512-expo' };

/** The hash of what the app is built from, if npm has noted these packages as installed. */
function sourceWith(packages: object): string {
  const installed = (path: unknown) => path === 'node_modules/.package-lock.json';
  jest
    .spyOn(fs, 'readFileSync')
    .mockImplementation((path, options) =>
      installed(path) ? JSON.stringify({ packages }) : read(path, options),
    );
  return sourceOf({});
}

test('the app is built anew once its packages are, not for what another npm, system or test needs', () => {
  const built = sourceWith({ 'node_modules/expo': EXPO });
  const later = { ...EXPO, integrity: 'sha512-later' };
  expect(sourceWith({ 'node_modules/expo': later })).not.toBe(built);
  const others = {
    'node_modules/expo': { ...EXPO, license: 'MIT' },
    'node_modules/fsevents': { integrity: 'sha512-mac', optional: true, os: ['darwin'] },
    'node_modules/eslint': { integrity: 'sha512-lint', dev: true },
    'node_modules/jest': { integrity: 'sha512-jest', devOptional: true },
  };
  expect(sourceWith(others)).toBe(built);
});
