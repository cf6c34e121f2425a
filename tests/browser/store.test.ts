/*
 * Plays the same story of store calls twice, in a Node process and in the browser, and expects
 * equal answers. Both lists go through `comparable` first, because ids and times differ between
 * the runs. A reload at the end shows that the browser has kept its data.
 */
import assert from 'node:assert/strict';
import { execFileSync } from 'node:child_process';
import { test } from 'node:test';

import { localDate } from '@/lib/day';
import { type StoreCall } from '@/ui/dev/store-calls';

import { storeStory } from '../support/store-story';
import { openPhone } from './open';
import { startApp } from './start-app';

declare const callStore: (calls: StoreCall[]) => Promise<string[]>;

/** Replaces ids and the present time, which differ from run to run. */
function comparable(answers: string[]): string[] {
  // Ids are numbered in the order they first appear: the first becomes `id-0`, the next `id-1`,
  // and the first one is `id-0` again wherever it returns. So an answer with the wrong id still
  // shows as a difference.
  const known = new Map<string, string>();
  const now = new RegExp(`${localDate()} \\d\\d:\\d\\d:\\d\\d`, 'g');
  return answers.map((answer) =>
    answer
      .replace(/[0-9a-f]{8}-[0-9a-f-]{27}/g, (id) => {
        if (!known.has(id)) known.set(id, `id-${known.size}`);
        return known.get(id)!;
      })
      .replace(now, 'now'),
  );
}

test('the library answers in the browser as it does on a plain database file', async () => {
  const printed = execFileSync(
    'npx',
    ['tsx', '--tsconfig', 'tests/bench/tsconfig.json', 'tests/support/tell-story.ts'],
    { encoding: 'utf8', maxBuffer: 2 ** 27 },
  );
  const expected = comparable(JSON.parse(printed) as string[]);
  const app = await startApp();
  const { context, page } = await openPhone();
  try {
    await page.goto(`${app.url}/dev/store`);
    await page.waitForFunction(() => 'callStore' in globalThis);
    const answers = comparable(await page.evaluate((calls) => callStore(calls), storeStory()));
    assert.deepEqual(answers, expected);

    await page.reload();
    await page.waitForFunction(() => 'callStore' in globalThis);
    // The story isn't played again here, so the count has to come from what was stored before the
    // reload.
    const kept = await page.evaluate(() => callStore([['countShelfBooks']]));
    assert.deepEqual(
      kept,
      expected.filter((answer) => answer.startsWith('countShelfBooks')),
    );
  } finally {
    await context.close();
    await app.close();
  }
});
