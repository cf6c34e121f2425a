import { copyFileSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import { brotliCompressSync, constants } from 'node:zlib';

import { regionOf } from '../src/constants/edition';
import { brandEn, brandZh } from '../src/strings/common';

import { filesBelow, noteBuilt, sourceOf } from './built';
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
    const settings = { ...process.env, ...env };
    // Noted before the build begins, since the build may miss later changes.
    const source = sourceOf(settings);
    runQuietly(`Building for ${NAMES[platform]}, about a minute`, args, {
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
      ...env,
    });
    if (platform !== 'web') continue;
    nameEdition(to, settings);
    compressFiles(to);
    noteBuilt(to, source);
  }
}

const EDITIONS = {
  cn: {
    name: '蓝鹊小屋',
    slogan: brandZh.slogan,
    colour: '#FBE5D1',
    icon: 'assets/images/cn/icon.png',
  },
  global: {
    name: 'Wrenfold',
    slogan: brandEn.slogan,
    colour: '#F8F4EC',
    icon: 'assets/images/icon.png',
  },
};

/**
 * Puts the edition into `index.html` and the manifest for home screens, since both are seen before
 * any script runs. Chats show the name and the slogan below a link.
 */
function nameEdition(folder: string, { EXPO_PUBLIC_REGION = 'cn' }: NodeJS.ProcessEnv): void {
  const edition = regionOf(EXPO_PUBLIC_REGION);
  const { name, slogan, colour, icon } = EDITIONS[edition];
  const page = `${folder}/index.html`;
  const text = readFileSync(page, 'utf8')
    .replace('%EDITION%', edition)
    .replace('%SLOGAN%', slogan)
    .replace(/(?<=<title>)[^<]*/, name);
  writeFileSync(page, text);

  copyFileSync(icon, `${folder}/icon.png`);
  const manifest = {
    name,
    id: '/',
    start_url: '/',
    display: 'standalone',
    background_color: colour,
    theme_color: colour,
    // Launchers cut their own shape out of it.
    icons: [{ src: '/icon.png', sizes: '1024x1024', type: 'image/png', purpose: 'any maskable' }],
  };
  writeFileSync(`${folder}/manifest.json`, JSON.stringify(manifest));
}

/**
 * Puts a compressed copy beside each file that gets clearly smaller by it. The service sends these
 * copies to browsers, as it has no time to compress files itself.
 */
function compressFiles(folder: string): void {
  // The best quality would take a small machine minutes, and saves little more.
  const params = { [constants.BROTLI_PARAM_QUALITY]: 5 };
  for (const file of filesBelow(folder)) {
    const whole = readFileSync(file);
    const copy = brotliCompressSync(whole, { params });
    if (copy.length < 0.9 * whole.length) writeFileSync(`${file}.br`, copy);
  }
}

/** The browser build with the pages for developers, which the browser tests use too. */
export const buildForTests = () => build(['web'], { EXPO_PUBLIC_DEV_PAGES: '1' });

export const isBuilt = (): boolean => existsSync(`${WEB_ROOT}/index.html`);

if (require.main === module) {
  const asked = process.argv.slice(2) as Platform[];
  build(asked.length > 0 ? asked : ['web']);
}
