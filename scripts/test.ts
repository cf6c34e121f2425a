import { readdirSync } from 'node:fs';

import { buildForTests } from './build';
import { chromium } from './chromium';
import { run } from './run';

run('npm', ['run', 'check']);
run('npx', ['jest']);
run('npx', ['tsx', 'tests/simulation/main.ts']);
const CHROMIUM = chromium();
buildForTests();
const tests = readdirSync('tests/browser').filter((file) => file.endsWith('.test.ts'));
run(
  'node',
  [
    '--import',
    'tsx',
    '--test',
    '--test-concurrency=2',
    ...tests.map((file) => `tests/browser/${file}`),
  ],
  { CHROMIUM },
);
