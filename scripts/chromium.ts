/*
 * Gets the path of a Chromium, preferring `CHROMIUM`, then what the shell finds. Only if there is
 * none, or a Chinese font can be added, does it install something, and then it looks again.
 */
import { execFileSync, spawnSync } from 'node:child_process';

import { chromium as playwright } from 'playwright-core';

const FONTS = ['fonts-noto-cjk', 'fonts-noto-color-emoji'];

/**
 * `command` is built into the shell, so it can't be started without `sh`.
 */
const onPath = (name: string): string | null => {
  const { status, stdout } = spawnSync('sh', ['-c', `command -v ${name}`], { encoding: 'utf8' });
  return status === 0 ? stdout.trim() : null;
};

const find = (): string | null =>
  process.env.CHROMIUM ?? onPath('chromium') ?? onPath('google-chrome');

/**
 * Without `fc-list` there is no output at all, which counts as yes: only an empty answer means
 * that the font is missing.
 */
const canDrawChinese = (): boolean =>
  spawnSync('fc-list', [':lang=zh', 'family'], { encoding: 'utf8' }).stdout?.trim() !== '';

const apt = (...packages: string[]) => {
  const quiet = {
    stdio: 'ignore' as const,
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  };
  execFileSync('apt-get', ['update'], quiet);
  execFileSync('apt-get', ['install', '-y', '--no-install-recommends', ...packages], quiet);
};

/**
 * Finds the browser that draws and tests the app, or installs one. If it may use apt-get, this also
 * installs a missing Chinese font.
 */
export function chromium(): string {
  const mayInstall = process.getuid?.() === 0 && onPath('apt-get') !== null;
  const found = find();
  // Where nothing can be installed, a browser without Chinese letters is still better than a
  // second one.
  if (found && (canDrawChinese() || !mayInstall)) return found;
  if (mayInstall) {
    const packages = found ? FONTS : ['chromium', ...FONTS];
    console.log(`Installing ${packages.join(', ')} with apt-get`);
    apt(...packages);
  } else {
    console.log('No Chromium here: Playwright downloads one');
    execFileSync('node', ['node_modules/playwright-core/cli.js', 'install', 'chromium'], {
      stdio: 'inherit',
    });
  }
  // Playwright keeps its download off the path, so `find` still gives null after one.
  return find() ?? playwright.executablePath();
}
