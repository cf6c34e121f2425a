import { readdirSync, statSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { run } from 'node:test';
import { spec, tap } from 'node:test/reporters';

import { chromium } from '../../scripts/chromium';

/**
 * Runs the browser tests, half as many files at once as there are cores. The longest file takes the
 * most time, so it begins first. If it came last, the other cores would have nothing left to do.
 */
const files = readdirSync(__dirname)
  .filter((name) => name.endsWith('.test.ts'))
  .map((name) => join(__dirname, name))
  .sort((one, other) => statSync(other).size - statSync(one).size);

process.env.CHROMIUM = chromium();
// A test that fails may leave a browser open. Without `forceExit`, its file would run for ever.
run({ files, concurrency: Math.ceil(availableParallelism() / 2), forceExit: true })
  .on('test:fail', () => {
    process.exitCode = 1;
  })
  .compose(process.stdout.isTTY ? new spec() : tap)
  .pipe(process.stdout);
