import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { button, getIn, tab } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');
const ISBN = '9799910700100';

test('a second tab takes the library over, and a link to a book opens over the shelf', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    const second = await context.newPage();
    await second.goto(app.url);
    await button(second, t.otherTab.again).tap();
    await tab(second, 'shelf').waitFor();
    await page.getByText(t.otherTab.title).waitFor();

    await second.goto(`${app.url}/?b=${ISBN}`);
    await second.waitForURL(/book/);
  } finally {
    await context.close();
    await app.close();
  }
});

test('keys reach what can be seen and nothing else, also in a dialog', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  /** The names that the focus goes through until it leaves the page. */
  const walk = async () => {
    const names: string[] = [];
    for (let step = 0; step < 40; step += 1) {
      await page.keyboard.press('Tab');
      const at = await page.evaluate(() => {
        const { activeElement: on, body } = document;
        const isSeen = on!.checkVisibility({ opacityProperty: true }) && !on!.closest('[inert]');
        const name = on!.getAttribute('aria-label') ?? on!.textContent;
        return { name, isSeen, isOut: on === body, moved: document.scrollingElement!.scrollTop };
      });
      if (at.isOut) break;
      assert.ok(at.isSeen && at.moved === 0, `${at.name} takes the focus`);
      names.push(at.name!);
    }
    return names;
  };
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, '豆包').tap({ trial: true });
    // What fades out until then can still have the focus.
    await page.getByText('To answer · 1').first().waitFor();
    await page.waitForTimeout(1500);
    const names = await walk();
    assert.ok(names.includes(t.tabs.settings) && !names.includes(t.home.search));

    await button(page, '豆包').focus();
    await page.keyboard.press('Enter');
    await page.getByRole('dialog').waitFor();
    assert.ok(!(await walk()).includes(t.tabs.settings));
    await page.keyboard.press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await page.waitForFunction(() => document.activeElement?.textContent?.includes('豆包'));
  } finally {
    await context.close();
    await app.close();
  }
});
