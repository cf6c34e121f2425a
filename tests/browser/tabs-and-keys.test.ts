/*
 * Checks what a browser does around the app: several tabs, the history, blocked storage, failed
 * starts, and above all the keyboard focus. Every test starts its own service and browser and
 * closes them in `finally`, the browser first. Conditions that hinder a start, such as a held
 * lock, a half-made folder or a blocked file, are set up before the app's page is opened. The
 * focus tests press real keys and then ask the page which element is active.
 */
import assert from 'node:assert/strict';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';

import { strings } from '@/strings';

import { ENTRIES, isbnOf } from '../../service/catalogue/books';
import { button, focusedDialog, getIn, giveConsent, goBack, openPage, tab } from './enter';
import { openPhone } from './open';
import { askForBook, startApp } from './start-app';
import { steerCamera } from './steered-camera';
import { tapsAt } from './taps-at';

const t = strings('en');
const ISBN = '9799910700100';

test('a second tab takes the library over, and a link to a book opens over the shelf', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    // A page of the same context shares storage and locks with the first one, as two tabs of one
    // browser do.
    const second = await context.newPage();
    await second.goto(app.url);
    await button(second, t.noLibrary.elsewhere.again).tap();
    await tab(second, 'shelf').waitFor();
    await page.getByText(t.noLibrary.elsewhere.title).waitFor();

    await second.goto(`${app.url}/?b=${ISBN}`);
    await second.waitForURL(/book/);
  } finally {
    await context.close();
    await app.close();
  }
});

test('a tab that sleeps has to be closed before another one gets the library', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    // This tab shows only the icon, so it belongs to the app's origin but runs none of its code.
    // It can hold the lock, yet can't answer when another tab asks for the library.
    const asleep = await context.newPage();
    await asleep.goto(`${app.url}/favicon.ico`);
    // The inner promise never settles, so the lock is held until the tab is closed. `void` keeps
    // `evaluate` from waiting for it forever.
    await asleep.evaluate(
      () => void navigator.locks.request('wrenfold', () => new Promise(() => {})),
    );
    await page.goto(app.url);
    await button(page, t.noLibrary.elsewhere.again).tap();
    await page.getByText(t.noLibrary.asleep.title).waitFor();
    await asleep.close();
    await button(page, t.noLibrary.asleep.again).tap();
    await getIn(page, 'parent');
  } finally {
    await context.close();
    await app.close();
  }
});

test('the second of two quick taps on the way back opens no tab', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await openPage(page, '/discover-lists');
    const capsule = page.getByText(t.common.back, { exact: true });
    await capsule.waitFor();
    // The place is measured once, so the later taps hit the same spot even after the page under it
    // has changed. Their claimed times, 1000, 1200 and 2200, put the second tap 200 milliseconds
    // after the first and the third a full second after the second, however slow the machine is.
    const tapAfter = await tapsAt(capsule);
    // The sign-in button was at the same spot. On a quick machine, a tap right now would count as a
    // second tap on that button.
    await tapAfter(1000);
    await page.waitForURL(`${app.url}/`);
    await tapAfter(1200);
    // That nothing opens can't be waited for, so a wrongly opened tab gets half a second to show
    // up.
    await page.waitForTimeout(500);
    // The address may be the former page's again for a moment, while the app tidies the history up.
    assert.doesNotMatch(page.url(), /logs/);
    // The same spot does open the logs once the tap comes late enough. This shows that the second
    // tap was held back and hadn't just missed.
    await tapAfter(2200);
    await page.waitForURL('**/logs');
  } finally {
    await context.close();
    await app.close();
  }
});

test('from another machine a browser needs https, and says so', async () => {
  const app = await startApp();
  const { context, page } = await openPhone({
    args: ['--host-resolver-rules=MAP books.home 127.0.0.1'],
  });
  try {
    await page.goto(app.url.replace('127.0.0.1', 'books.home'));
    await page.getByText(t.noLibrary.insecure.title).waitFor();
  } finally {
    await context.close();
    await app.close();
  }
});

test('a browser that blocks cookies opens no library, and says why', async () => {
  // The setting has to lie in the profile before the browser starts with it. The folder can go
  // only after the context is closed, as the browser uses it until then.
  const profile = mkdtempSync(join(tmpdir(), 'no-cookies-'));
  mkdirSync(join(profile, 'Default'));
  const settings = { default_content_setting_values: { cookies: 2 } };
  writeFileSync(join(profile, 'Default/Preferences'), JSON.stringify({ profile: settings }));
  const app = await startApp();
  const { context, page } = await openPhone({ profile });
  try {
    await page.goto(app.url);
    await page.getByText(/cookies/).waitFor();
    // The wait begins before the tap, or a quick reload could be over before anybody listens.
    // Cookies are still blocked afterwards, so the same message has to come back.
    const reloaded = page.waitForEvent('load');
    await button(page, t.noLibrary.closed.again).tap();
    await reloaded;
    await page.getByText(/cookies/).waitFor();
  } finally {
    await context.close();
    await app.close();
    rmSync(profile, { recursive: true });
  }
});

test('a library opens although its very first start was cut off', async () => {
  const app = await startApp();
  const { context, page } = await openPhone();
  try {
    await page.goto(`${app.url}/favicon.ico`);
    // SQLite had only made the first of its files.
    await page.evaluate(async () => {
      // The icon's page has the app's origin without starting the app, so the origin's private
      // files can be prepared before the first real start.
      const files = await navigator.storage.getDirectory();
      const folder = await files.getDirectoryHandle('expo-sqlite', { create: true });
      await folder.getFileHandle('first', { create: true });
    });
    await page.goto(app.url);
    await giveConsent(page);
  } finally {
    await context.close();
    await app.close();
  }
});

test('a library that could not be opened opens with another try', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    let isOut = true;
    // `isOut` is read anew for each request. It changes only after the message has appeared, so
    // the first start surely fails and the next try gets its file.
    await page.route(/\.wasm$/, (request) => (isOut ? request.abort() : request.continue()));
    await page.goto(app.url);
    const again = button(page, t.noLibrary.closed.again);
    await again.waitFor();
    isOut = false;
    await again.tap();
    await getIn(page, 'parent');
  } finally {
    await context.close();
    await app.close();
  }
});

test('keys reach what can be seen and nothing else, also in a dialog', async () => {
  const app = await startApp({ sample: true });
  await askForBook(app);
  const { context, page } = await openPhone();
  /** The names that the focus goes through until it leaves the page. */
  const walk = async () => {
    const names: string[] = [];
    // The walk normally ends when the focus falls back to the body. The 40 steps are a limit in
    // case it goes round in a circle.
    for (let step = 0; step < 40; step += 1) {
      await page.keyboard.press('Tab');
      const at = await page.evaluate(async () => {
        // In its first frames, a button that fades in can't be seen yet.
        for (let frame = 0; frame < 5; frame += 1) await new Promise(requestAnimationFrame);
        const { activeElement: on, body } = document;
        const isSeen = on!.checkVisibility({ opacityProperty: true });
        const name = on!.getAttribute('aria-label') ?? on!.textContent;
        return { name, isSeen, isOut: on === body, moved: document.scrollingElement!.scrollTop };
      });
      if (at.isOut) break;
      // A focus on something out of sight would make the browser scroll the document to it, so a
      // scroll position other than 0 fails as well.
      assert.ok(at.isSeen && at.moved === 0, `${at.name} takes the focus`);
      names.push(at.name!);
    }
    return names;
  };
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, '豆包').tap({ trial: true });
    await page.getByText('To answer · 1').first().waitFor();
    const names = await walk();
    // The books are still down, so their search mustn't be among the stops, while the tabs of the
    // first page must.
    assert.ok(names.includes(t.tabs.settings) && !names.includes(t.home.search));

    await button(page, '豆包').focus();
    await page.keyboard.press('Enter');
    await focusedDialog(page);
    // With the dialog open, the tabs behind it mustn't take the focus any more.
    assert.ok(!(await walk()).includes(t.tabs.settings));
    await page.keyboard.press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await page.waitForFunction(() => document.activeElement?.textContent?.includes('豆包'));
  } finally {
    await context.close();
    await app.close();
  }
});

test('the keys alone lead to the books and down again, and from a scanned book to its log', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  const camera = await steerCamera(page);
  // Goes on from where the focus stands and gives up after `most` presses, so the limit is part of
  // the check: the search has to come within 3 presses once the books are up.
  const reach = async (name: string, most = 30) => {
    for (let step = 0; step < most; step += 1) {
      await page.keyboard.press('Tab');
      const on = await page.evaluate(() => {
        const { activeElement } = document;
        return activeElement!.ariaLabel ?? activeElement!.textContent;
      });
      if (on?.startsWith(name)) return;
    }
    assert.fail(`The keys don't lead to “${name}”`);
  };
  const press = async (name: string) => {
    await reach(name);
    await page.keyboard.press('Enter');
  };
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, t.home.batchCheckin).tap({ trial: true });
    await press(t.home.shelfTitle);
    await reach(t.home.search, 3);
    // This only leaves the search.
    await page.keyboard.press('Escape');
    await reach('阿墩不想搬家', 12);
    // This second Escape takes the books down, so that the next keys can reach the button of the
    // first page again.
    await page.keyboard.press('Escape');
    await press(t.home.batchCheckin);

    await page.waitForURL('**/scan?**');
    const thunder = ENTRIES.find(({ key }) => key === 'thunder')!;
    await camera.show(isbnOf(thunder));
    await focusedDialog(page);
    await press(t.scan.custom);
    // Typed keys go to whatever has the focus, so the box must have it before the number is typed.
    await page.getByRole('textbox').and(page.locator(':focus')).waitFor();
    await page.keyboard.type('12');
    await page.keyboard.press('Enter');
    await button(page, t.scan.customMinutes(12)).waitFor();
    await press(t.scan.submitCheckin);
    await page.getByRole('alert').getByText(t.scan.logged(thunder.title)).waitFor();
  } finally {
    await context.close();
    await app.close();
  }
});

test('the keys go on where they had left a page, and turn the wheels of a date', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  const press = async (name: string | RegExp) => {
    // After this key, the browser knows that the user moves the focus without a finger.
    await page.keyboard.press('Tab');
    // The focus is set directly on the button, so it doesn't matter where the Tab before it led.
    await page.getByRole('button', { name }).last().focus();
    await page.keyboard.press('Enter');
  };
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await tab(page, 'settings').tap();
    await press(t.settingsPage.faqRow);
    await page.waitForURL(/faq/);
    await goBack(page);
    await page.waitForFunction(
      (row) => document.activeElement?.textContent === row,
      t.settingsPage.faqRow,
    );

    await press(t.settingsPage.addChild);
    await press(new RegExp(`^${t.settingsPage.childBirthdayShort}`));
    // Each wheel is a group of radio buttons, and the first checked one is the year. From 2020,
    // the arrow up has to check 2019 and take the focus along.
    const year = page.getByRole('radio', { checked: true }).first();
    const before = Number(await year.textContent());
    await year.focus();
    await page.keyboard.press('ArrowUp');
    const earlier = page.getByRole('radio', { checked: true, name: String(before - 1) });
    await earlier.and(page.locator(':focus')).waitFor();
    await page.keyboard.press('Tab');
    // Years and days are plain digits, so a letter tells that Tab has left the whole wheel of
    // years and reached the months.
    assert.match(await page.locator(':focus').innerText(), /[a-z]/, 'the months come next');
  } finally {
    await context.close();
    await app.close();
  }
});

test('the enter key opens a link, and the new page says its name and gives the focus back', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  // A locator is looked up anew at each use, so this one follows the focus. Joined with `and`, it
  // waits until a given element has it.
  const focus = page.locator(':focus');
  const isTitled = (heading: string, app = 'Wrenfold') =>
    page.waitForFunction((title) => document.title === title, `${heading} · ${app}`);
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await isTitled(t.tabs.shelf);
    await tab(page, 'plan').tap();
    await page.waitForURL('**/plan');
    const link = page.getByRole('link', { disabled: false }).first();
    await link.press('Enter');
    // The first link of the plan may lead to various pages, so any other path will do. The title
    // is then compared with the heading that has the focus there.
    await page.waitForURL(({ pathname }) => pathname !== '/plan');
    const heading = page.getByRole('heading').and(focus);
    await isTitled(await heading.innerText());
    await goBack(page);
    await link.and(focus).waitFor();

    await tab(page, 'settings').tap();
    await isTitled(t.settingsPage.title);
    // A tab or a sheet has the focus itself, and keeps it.
    await tab(page, 'settings').and(focus).waitFor();
    const help = page.getByRole('button', { name: t.settingsPage.faqRow });
    await help.tap();
    await page.getByRole('textbox').tap();
    await page.keyboard.type('box');
    await goBack(page);
    // Who has tapped it sees no ring around it, also after typing.
    await help.and(page.locator(':focus:not(:focus-visible)')).waitFor();
    await page.getByRole('button', { name: t.settingsPage.langRow }).tap();
    await page.getByRole('dialog').and(focus).waitFor();
    await isTitled(t.languagePage.title);
    await page.getByText('中文', { exact: true }).tap();
    // The change of language has to reach both halves of the title, the page's name and the app's.
    await isTitled(strings('zh').languagePage.title, '蓝鹊小屋');
  } finally {
    await context.close();
    await app.close();
  }
});

test('after a sheet over another one, the focus goes back step by step', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await tab(page, 'settings').tap();
    const focus = page.locator(':focus');
    const [account, email] = [t.settingsPage.accountTitle, t.settingsPage.loginEmailRow].map(
      (name) => page.getByRole('button', { name }).first(),
    );
    await account!.press('Enter');
    await focusedDialog(page);
    await email!.press('Enter');
    await page.getByRole('textbox').and(focus).waitFor();
    // The sheets close in the reverse order. The first Escape leads back to the email row inside
    // the account sheet, the second to the account row on the page below.
    for (const opener of [email, account]) {
      await page.keyboard.press('Escape');
      await opener!.and(focus).waitFor();
    }
  } finally {
    await context.close();
    await app.close();
  }
});
