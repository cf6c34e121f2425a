import { availableParallelism, totalmem } from 'node:os';

import { JEST } from './run';
import { sideBySide, type Step, tellEnd } from './side-by-side';

const UNITS = { name: 'Unit tests', args: [JEST] };
const CHECKS = ['lint', 'typecheck', 'circles'].map((script) => ({
  name: `npm run ${script}`,
  args: [process.env.npm_execpath!, 'run', script],
}));
const BUILD = {
  name: 'Build for the browser',
  args: ['--import', 'tsx', '--eval', `require('./scripts/build').buildForTests()`],
};
const STORIES = { name: 'Simulation', args: ['--import', 'tsx', 'tests/simulation/main.ts'] };
const BROWSER = { name: 'Browser tests', args: ['--import', 'tsx', 'tests/browser/main.ts'] };

/**
 * How many steps run at once depends on the machine: Jest keeps nearly all cores busy and takes up
 * to 2 GB for each core, and lint takes 3 GB.
 */
const cores = availableParallelism();
const beside = Math.min(cores / 4, (totalmem() / 1e9 - 2 * cores) / 3);
const atOnce = Math.max(1, Math.floor(1 + beside));

async function main() {
  const failed: Step[] = await sideBySide([UNITS, ...CHECKS, BUILD, STORIES], atOnce);
  if (!failed.includes(BUILD)) failed.push(...(await sideBySide([BROWSER], 1)));
  tellEnd(failed);
}

void main();
