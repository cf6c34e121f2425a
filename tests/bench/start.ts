import { type Page } from 'playwright-core';

import { buildForTests } from '../../scripts/build';
import { getIn } from '../browser/enter';
import { openPhone } from '../browser/open';
import { startApp } from '../browser/start-app';
import { figure, median } from './figure';

const ROUNDS = 5;
/**
 * How much longer a start may take without answers. One that waited for them would take far longer.
 */
const MOST_TIMES = 1.4;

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

async function printSteps(page: Page): Promise<void> {
  const rounds: Steps[] = [];
  for (let round = 0; round < ROUNDS; round += 1) rounds.push(await stepsOfStart(page));
  const steps = Object.keys(rounds[0]!).map(
    (step) => [median(rounds.map((times) => times[step]!)), step] as const,
  );
  console.log('\nThe start in the browser, ms since the page was asked for:');
  for (const [at, step] of steps.sort(([a], [b]) => a - b))
    console.log(`${at.toFixed(0).padStart(6)}  ${step}`);
}

/** How much the browser may have to load before the first page can be used. */
const MOST_MB = 2;

async function benchFirstVisit(url: string): Promise<void> {
  const { context, page } = await openPhone();
  const sizes: Promise<number>[] = [];
  page.on('requestfinished', (request) =>
    sizes.push(request.sizes().then(({ responseBodySize }) => responseBodySize)),
  );
  try {
    await page.goto(url);
    await page.waitForFunction(() => performance.getEntriesByName('start: splash gone').length > 0);
    const bytes = await Promise.all(sizes);
    const sent = bytes.reduce((sum, size) => sum + size, 0) / 1e6;
    figure('sent until the first page can be used', `${sent.toFixed(2)} MB`, sent < MOST_MB);
  } finally {
    await context.close();
  }
}

/** A signed-in parent opens the app: with the service there, and with one that never answers. */
export async function benchStart(): Promise<void> {
  buildForTests();
  const app = await startApp({ sample: true });
  await benchFirstVisit(app.url);
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await printSteps(page);

    // While playwright watches the requests, the browser caches no files. So it also watches them
    // when the service answers, and both kinds of start are equally slow.
    let isSilent = false;
    await page.route('**/api/**', (request) => (isSilent ? undefined : request.continue()));
    const drawn = { answered: [] as number[], silent: [] as number[] };
    for (let round = 0; round < 2 * ROUNDS; round += 1) {
      isSilent = round % 2 === 1;
      const steps = await stepsOfStart(page);
      drawn[isSilent ? 'silent' : 'answered'].push(steps['first page drawn']!);
    }
    const [answered, silent] = [median(drawn.answered), median(drawn.silent)];
    figure(
      'first page while the service is silent',
      `${silent.toFixed(0)} ms, with answers ${answered.toFixed(0)} ms`,
      silent <= answered * MOST_TIMES,
    );
  } finally {
    await context.close();
    await app.close();
  }
}
