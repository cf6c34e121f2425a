import { readdirSync } from 'node:fs';

import { buildForTests } from './build';
import { chromium } from './chromium';
import { JEST, run } from './run';

run([process.env.npm_execpath!, 'run', 'check']);
run([JEST]);
run(['--import', 'tsx', 'tests/simulation/main.ts']);
const CHROMIUM = chromium();
buildForTests();
const tests = readdirSync('tests/browser').filter((file) => file.endsWith('.test.ts'));
run(
  [
    '--import',
    'tsx',
    '--test',
    '--test-concurrency=2',
    ...tests.map((file) => `tests/browser/${file}`),
  ],
  { CHROMIUM },
);
