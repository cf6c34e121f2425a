import { existsSync, readFileSync, writeFileSync } from 'node:fs';

import { regionOf } from '../src/constants/edition';

import { EXPO, runQuietly } from './run';

export const WEB_ROOT = 'dist/web';

const NAMES = { web: 'the browser', android: 'Android', ios: 'iOS' };
type Platform = keyof typeof NAMES;

/** Builds the app for the given platforms, each into a folder of its name. */
export function build(
  platforms: Platform[],
  env: Record<string, string> = {},
  folder = 'dist',
): void {
  for (const platform of platforms) {
    const to = `${folder}/${platform}`;
    const args = [EXPO, 'export', '--platform', platform, '--output-dir', to];
    runQuietly(`Building for ${NAMES[platform]}, about a minute`, args, {
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
      ...env,
    });
    if (platform === 'web') nameEdition(`${to}/index.html`, { ...process.env, ...env });
  }
}

/** The first page is seen before any script that could know the edition. */
function nameEdition(page: string, { EXPO_PUBLIC_REGION = 'cn' }: NodeJS.ProcessEnv): void {
  const text = readFileSync(page, 'utf8');
  writeFileSync(page, text.replace('%EDITION%', regionOf(EXPO_PUBLIC_REGION)));
}

/** The browser build with the pages for developers, which the browser tests use too. */
export const buildForTests = () => build(['web'], { EXPO_PUBLIC_DEV_PAGES: '1' });

export const isBuilt = (): boolean => existsSync(`${WEB_ROOT}/index.html`);

if (require.main === module) {
  const asked = process.argv.slice(2) as Platform[];
  build(asked.length > 0 ? asked : ['web']);
}
