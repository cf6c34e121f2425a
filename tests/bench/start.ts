import { type Page } from 'playwright-core';

import { buildForTests } from '../../scripts/build';
import { getIn } from '../browser/enter';
import { openPhone } from '../browser/open';
import { startApp } from '../browser/start-app';
import { figure } from './figure';

const ROUNDS = 5;
/** What a start may take longer while the service is silent: the machine's own unrest. */
const UNREST_MS = 150;

type Steps = Record<string, number>;

/** Starts the app anew and reads when each step was done. */
async function stepsOfStart(page: Page): Promise<Steps> {
  await page.reload();
  await page.waitForFunction(() => performance.getEntriesByName('start: splash gone').length > 0);
  return page.evaluate(() =>
    Object.fromEntries(
      performance
        .getEntriesByType('mark')
        .filter(({ name }) => name.startsWith('start: '))
        .map(({ name, startTime }) => [name.replace('start: ', ''), startTime]),
    ),
  );
}

async function medianSteps(page: Page): Promise<Steps> {
  const rounds: Steps[] = [];
  for (let round = 0; round < ROUNDS; round += 1) rounds.push(await stepsOfStart(page));
  const median = (step: string) =>
    rounds.map((steps) => steps[step]!).sort((a, b) => a - b)[Math.floor(ROUNDS / 2)]!;
  return Object.fromEntries(Object.keys(rounds[0]!).map((step) => [step, median(step)]));
}

/** A signed-in parent opens the app: with the service there, and with one that never answers. */
export async function benchStart(): Promise<void> {
  buildForTests();
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    const usual = await medianSteps(page);
    console.log('\nThe start in the browser, ms since the page was asked for:');
    for (const [step, at] of Object.entries(usual).sort(([, a], [, b]) => a - b))
      console.log(`${at.toFixed(0).padStart(6)}  ${step}`);

    // While requests are watched the browser keeps no files, so both starts are watched.
    let isSilent = false;
    await page.route('**/api/**', (request) => (isSilent ? undefined : request.continue()));
    const drawn = (await medianSteps(page))['first page drawn']!;
    isSilent = true;
    const waited = (await medianSteps(page))['first page drawn']!;
    figure(
      'first page while the service is silent',
      `${waited.toFixed(0)} ms, with answers ${drawn.toFixed(0)} ms`,
      waited <= drawn + UNREST_MS,
    );
  } finally {
    await context.close();
    await app.close();
  }
}
