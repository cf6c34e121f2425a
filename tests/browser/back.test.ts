import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { test } from 'node:test';

import { type Page } from 'playwright-core';

import { strings } from '@/strings';

import { ENTRIES, idOf } from '../../service/catalogue/books';
import { button, focusedDialog, getIn, goBack, openPage, scanToRead, tab } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { drag } from './shelf-page';
import { startApp } from './start-app';
import { steerCamera } from './steered-camera';

const t = strings('en');
/** He has no questions to answer, so his capsule offers what the page can do. */
const GRANDPA = '13800000003';

const BOOK = idOf('weather-drizzle');
const NAMELESS = idOf('baleine');
/** Neither on the shelf nor ever read. */
const STRANGER = ENTRIES.find(({ key }) => key === 'well-library')!;

test('each way out of a page leads to where it was opened, and each press after it counts', async () => {
  const app = await startApp({ sample: true });
  app.service.db.run(
    `UPDATE books SET title = '待识别', isbn = NULL, ai_status = 'none' WHERE id = ?`,
    NAMELESS,
  );
  const { context, page } = await openPhone();
  const camera = await steerCamera(page);

  const tap = (name: string) => button(page, name).tap();
  const comesTo = (path: string) => page.waitForURL(({ pathname }) => pathname === path);
  const shootCover = async () => {
    const cover = readFileSync(`service/catalogue/covers/${STRANGER.key}.webp`, 'base64');
    await camera.showCover(`data:image/webp;base64,${cover}`);
    await tap(t.scan.shutter);
  };

  const scanStranger = async () => {
    await scanToRead(page).tap();
    await tap(t.lookup.photoEntry);
    await shootCover();
    await page.getByRole('button', { name: new RegExp(`^${t.lookup.matchPick}`) }).tap();
    await comesTo(`/book/${idOf(STRANGER.key)}`);
    // Waits, since a page that isn't loaded yet doesn't ask if the book belongs on the shelf.
    await page.getByText(t.bookHome.offShelfTitle).waitFor();
  };
  const openCamera = async () => {
    await openPage(page, `/book/${NAMELESS}`);
    await tap(t.unidentifiedAction);
    await button(page, t.scan.shutter).waitFor();
  };
  const read = async () => {
    await openPage(page, `/book/${BOOK}`);
    await tap(t.capsule.actionCoread);
    await button(page, t.coread.start).waitFor();
  };
  const openWord = async () => {
    await read();
    await tap(t.coread.wordsTab);
    await page.getByRole('button', { name: /^drizzle/ }).tap();
    await button(page, t.coread.back).waitFor();
  };
  const openLog = async () => {
    await tab(page, 'logs').tap();
    await comesTo('/logs');
  };
  /** On a slow phone, a row can be tapped before the router knows of its tab. */
  const openRowOfNewTab = async () => {
    const row = page.getByText(t.settingsPage.faqRow, { exact: true });
    await row.waitFor({ state: 'attached' });
    const settings = await tab(page, 'settings').elementHandle();
    await row.evaluate(async (element: HTMLElement, to) => {
      (to as HTMLElement).click();
      while (element.closest('[inert]')) await new Promise((resolve) => setTimeout(resolve));
      element.click();
    }, settings);
    await comesTo('/faq');
  };
  const openAddress = async () => {
    await page.goto(`${app.url}/coread/${BOOK}`);
    await button(page, t.coread.start).waitFor();
  };
  /** The history as an earlier version of the app left it, without the places of its entries. */
  const comeFromEarlierVersion = async () => {
    await page.evaluate(async () => {
      const push = History.prototype.pushState.bind(history);
      const { get } = Object.getOwnPropertyDescriptor(History.prototype, 'state')!;
      // Until the app has come back to the page's own entry, it still moves in the history.
      while (get!.call(history).place > 0) await new Promise(requestAnimationFrame);
      push({ id: 'settings' }, '', '/settings');
      push({ id: 'family' }, '', '/family');
      push({ id: 'family', covered: true }, '', '/family');
    });
    await page.reload();
    await focusedDialog(page);
  };

  const press = () => goBack(page);
  const pressAndAnswer = async () => {
    await press();
    await tap(t.shelfAsk.notNow);
  };
  const identify = async () => {
    await shootCover();
    await page.getByText(t.scan.statusConfirm).tap();
    await page.getByRole('button', { name: STRANGER.title }).tap();
  };
  const escape = () => page.keyboard.press('Escape');

  /**
   * How a page is opened and left, where that leads, and after how many presses the tabs are back.
   */
  const ways: [() => Promise<void>, () => Promise<void>, string, number][] = [
    [openLog, press, '/', 0],
    [openRowOfNewTab, press, '/settings', 1],
    [scanStranger, pressAndAnswer, '/', 0],
    [openCamera, () => tap(t.common.cancel), `/book/${NAMELESS}`, 1],
    [read, () => tap(t.common.back), `/book/${BOOK}`, 1],
    [openWord, press, `/coread/${BOOK}`, 2],
    [openWord, () => tap(t.coread.back), `/coread/${BOOK}`, 2],
    [openAddress, escape, `/book/${BOOK}`, 1],
    [comeFromEarlierVersion, escape, '/settings', 4],
    // This comes last: its notice appears as a button where the next tap would go.
    [openCamera, identify, `/book/${NAMELESS}`, 1],
  ];
  try {
    await page.goto(app.url);
    await getIn(page, 'parent', 'en', GRANDPA);
    for (const [open, leave, path, presses] of ways) {
      await page.getByRole('tab', { name: t.tabs.shelf, selected: true }).waitFor();
      await open();
      await leave();
      await comesTo(path);
      for (let left = presses; left > 0; left -= 1) await press();
      await comesTo('/');
    }
  } finally {
    await context.close();
    await app.close();
  }
});

/**
 * Chrome's own back button leaves an app that nobody has touched. Whatever playwright asks a page
 * counts as a touch, so here Chrome itself says where things are.
 */
async function handsOn(page: Page) {
  const chrome = await page.context().newCDPSession(page);
  const find = async (name: string) => {
    const { nodes } = await chrome.send('Accessibility.getFullAXTree');
    const node = nodes.findLast(
      (at) => at.backendDOMNodeId && String(at.name?.value).startsWith(name),
    );
    assert.ok(node, `“${name}” is not in sight`);
    const { backendDOMNodeId: backendNodeId } = node;
    const { quads } = await chrome.send('DOM.getContentQuads', { backendNodeId });
    const [left, top, , , right, bottom] = quads[0]!;
    return { x: (left! + right!) / 2, y: (top! + bottom!) / 2 };
  };
  /** Waits until it stands still. */
  const see = async (name: string) => {
    let place = { x: 0, y: 0 };
    await eventually(async () => {
      const before = place;
      place = await find(name);
      await page.waitForTimeout(500);
      assert.deepEqual(place, before);
    });
    return place;
  };
  return {
    see,
    async tap(name: string) {
      const touchPoints = [await see(name)];
      await chrome.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
      await chrome.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    },
    /** A mouse can have this button, too. Only its release, since pressing it counts as a touch. */
    back: () =>
      chrome.send('Input.dispatchMouseEvent', {
        type: 'mouseReleased',
        button: 'back',
        x: 0,
        y: 0,
      }),
  };
}

test('the back button of Chrome stays in the app, whatever was touched before', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await page.goto('about:blank');
    await page.goto(app.url);

    const { see, tap, back } = await handsOn(page);
    const raise = async () => {
      await see(t.home.batchCheckin);
      await drag(page, 190, 500, 250);
      await see(t.home.search);
    };
    const openBook = async () => {
      await raise();
      await tap('阿墩不想搬家');
      await see(t.capsule.actionCoread);
    };
    const openMember = async () => {
      await tap(t.tabs.settings);
      await tap('豆包果果的家');
      await tap('爸爸');
      await see(t.familyPage.relationSection);
    };
    const read = async () => {
      await openBook();
      await tap(t.capsule.actionCoread);
      await tap(t.coread.start);
      await see(t.coread.finish);
    };
    const home = t.home.batchCheckin;
    /** How a page is opened, and what each press shows. */
    const ways: [() => Promise<void>, string[]][] = [
      [raise, [home]],
      [openBook, [t.home.search, home]],
      [openMember, [t.familyPage.familySettingsSection, t.settingsPage.faqRow, home]],
      [read, [t.coread.pauseTitle, t.coread.finish]],
    ];
    for (const [open, shown] of ways) {
      await open();
      for (const name of shown) {
        await back();
        await see(name);
      }
    }
  } finally {
    await context.close();
    await app.close();
  }
});
