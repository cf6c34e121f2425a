/*
 * Plays the states of the pill on the kit page and measures where its lower edge lies in each. The
 * edge found at the start is the yardstick for the notice, the sheet and the return from it. The
 * last part checks that the busy state costs no script work and that nothing goes on moving
 * afterwards.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';

test('one pill says what happens, and keeps its place under a sheet', async () => {
  const app = await startApp();
  const { context, page } = await openPhone();
  // Takes the last button of a name, while `tap` takes the first, so the pill and a control on the
  // page can be told apart.
  const pill = (name: string) => page.getByRole('button', { name, exact: true }).last();
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).first().tap();
  const foot = async (name: string) => {
    await pill(name).getByText(name, { exact: true }).waitFor();
    const box = await pill(name).boundingBox();
    // Compares the lower edge and not the top, so the pill may change its height. Rounding absorbs
    // fractions: 700.4 and 48 give 748.
    return Math.round(box!.y + box!.height);
  };
  try {
    await page.goto(`${app.url}/dev/kit?section=status&lang=en`);
    const place = await foot('Recent activity');

    await tap('notice');
    assert.equal(await foot('Saved'), place);
    // Nothing is tapped here: the notice has to give way to the earlier content by itself.
    assert.equal(await foot('Recent activity'), place);

    await tap('action with segment');
    await pill('Edit').waitFor();
    await tap('open sheet');
    assert.equal(await foot('Save changes'), place);
    // While the sheet is open, the page's own action must not be offered as a button. It returns
    // after Cancel.
    assert.equal(await page.getByRole('button', { name: 'Scan books' }).count(), 0);
    await tap('Cancel');
    assert.equal(await foot('Scan books'), place);

    // A script that turned the arrow, frame by frame, would use up the phone's battery.
    await tap('busy action');
    await pill('Looking it up').getByText('Looking it up', { exact: true }).waitFor();
    // The pill may still be changing when the first watch begins. Each try counts afresh for half
    // a second, and one quiet stretch is enough. An animation in CSS changes no attributes, so it
    // doesn't count.
    await eventually(async () => {
      const changes = await page.evaluate(async () => {
        let count = 0;
        const watcher = new MutationObserver((seen) => (count += seen.length));
        watcher.observe(document.body, { subtree: true, attributes: true, childList: true });
        await new Promise((resolve) => setTimeout(resolve, 500));
        watcher.disconnect();
        return count;
      });
      assert.equal(changes, 0);
    });
    // The arrow comes to rest when the work ends, also the second time.
    for (const name of ['action', 'busy action', 'action']) await tap(name);
    // An arrow that spins without end would stay in this list, so the check could never pass.
    await eventually(async () => {
      const moving = await page.evaluate(() => document.getAnimations().length);
      assert.equal(moving, 0);
    });
  } finally {
    await context.close();
    await app.close();
  }
});
