import { existsSync } from 'node:fs';

import { run } from './run';

export const WEB_ROOT = 'dist/web';

/** Builds the app for the given platforms into `dist/`. */
export function build(...platforms: ('web' | 'android' | 'ios')[]): void {
  for (const platform of platforms) {
    run('npx', ['expo', 'export', '--platform', platform, '--output-dir', `dist/${platform}`], {
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
    });
  }
}

export const isBuilt = (): boolean => existsSync(`${WEB_ROOT}/index.html`);

if (require.main === module) build(...(process.argv.slice(2) as Parameters<typeof build>));
