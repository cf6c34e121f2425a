import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type Locator, type Page } from 'playwright-core';

import { strings } from '@/strings';

import { idOf } from '../../service/catalogue/books';
import { button, getIn, giveConsent, openPage, signUp } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');
const KEYBOARD = 336;
const NOTCH = 47;
const TEXT = '9';
const BOOK = idOf('weather-drizzle');

/**
 * Imitates a phone's keyboard, which lies over the page. The browser doesn't scroll to the field by
 * itself; only the app can do that.
 */
function coverByKeyboard(height: number) {
  const { focus } = HTMLElement.prototype;
  HTMLElement.prototype.focus = function () {
    focus.call(this, { preventScroll: true });
  };
  Element.prototype.scrollIntoView = () => {};
  for (const change of ['focusin', 'focusout']) {
    addEventListener(change, () =>
      setTimeout(() => {
        const isUp = document.activeElement?.matches('input, textarea');
        const value = innerHeight - (isUp ? height : 0);
        if (visualViewport!.height === value) return;
        Object.defineProperty(visualViewport, 'height', { value, configurable: true });
        visualViewport!.dispatchEvent(new Event('resize'));
      }, 100),
    );
  }
}

/** Scrolls the field as low as a finger can still reach it. There, a keyboard would cover it. */
const lower = (field: Locator) =>
  field.evaluate((box) => {
    const LOWEST = innerHeight - 110;
    for (let view = box.parentElement; view; view = view.parentElement) {
      view.scrollTop += box.getBoundingClientRect().bottom - LOWEST;
    }
  });

/** Changes the text without pressing keys: after a key, the browser would scroll to the field. */
const write = (field: Locator, text: string) =>
  field.evaluate((box, value) => {
    Object.getOwnPropertyDescriptor(Object.getPrototypeOf(box), 'value')!.set!.call(box, value);
    box.dispatchEvent(new Event('input', { bubbles: true }));
  }, text);

/** Waits until nothing covers the field, and the page's button is between it and the keyboard. */
const seesAbove = (field: Locator, action: Locator) =>
  eventually(async () => {
    const place = (await action.boundingBox())!;
    const { height } = field.page().viewportSize()!;
    assert(place.y + place.height <= height - KEYBOARD, 'the button lies below the keyboard');
    const box = (await field.boundingBox())!;
    assert(box.y >= NOTCH && box.y + box.height <= place.y, 'the field is covered');
    const isFree = await field.evaluate((element) => {
      const { left, right, top, bottom } = element.getBoundingClientRect();
      return [top + 4, bottom - 4].every(
        (y) => document.elementFromPoint((left + right) / 2, y) === element,
      );
    });
    assert(isFree, 'something lies over the field');
  });

interface Typed {
  /** `new` signs up in the global edition, and `parent` belongs to the sample family. */
  as: 'new' | 'parent';
  /**
   * Goes to the field. Returns it with the name of the page's button, and perhaps with a title that
   * has to stay in reach.
   */
  find: (page: Page, url: string) => Promise<[field: Locator, action: string, title?: Locator]>;
}

const FIELDS: Record<string, Typed> = {
  'the password of a new account': {
    as: 'new',
    async find(page, url) {
      await page.addInitScript(() => Object.assign(globalThis, { EDITION: 'global' }));
      await page.goto(url);
      await giveConsent(page);
      await button(page, t.loginPage.linkRegister).tap();
      // From one field to the next the keyboard stays.
      await page.getByLabel(t.loginPage.fieldEmail, { exact: true }).tap();
      const password = page.getByLabel(t.loginPage.fieldPassword, { exact: true });
      return [password, t.loginPage.submitRegister];
    },
  },
  'another word for who one is to the child': {
    as: 'new',
    async find(page, url) {
      await signUp(page, url);
      await page.getByLabel(t.welcome.nameLabel).fill('Mum');
      // The keyboard comes a moment later, and lifts the button.
      await page.waitForFunction(() => visualViewport!.height < innerHeight);
      await button(page, t.welcome.next).tap();
      await button(page, t.settingsPage.childProfileConsentAgree).tap();
      await lower(button(page, t.welcome.relationOther));
      await button(page, t.welcome.relationOther).tap();
      const other = page.getByRole('textbox', { name: t.welcome.relationOther });
      return [other, t.welcome.start];
    },
  },
  'what one is called in a new family': {
    as: 'parent',
    async find(page) {
      await openPage(page, '/join-family');
      return [page.getByLabel(t.familyPage.joinCustomLabel), t.familyPage.joinBtn(TEXT)];
    },
  },
  'the note after reading together': {
    as: 'parent',
    async find(page) {
      await openPage(page, `/coread/${BOOK}`);
      await button(page, t.coread.start).tap();
      await button(page, t.coread.finish).tap();
      return [page.getByLabel(t.coread.notePh), t.coread.record];
    },
  },
  'the search for books that belong on a list': {
    as: 'parent',
    async find(page) {
      await openPage(page, '/?filter=lists');
      await page.getByRole('button', { name: /^下雨天/ }).tap();
      await button(page, t.bookLists.addBooks).tap();
      return [page.getByRole('textbox', { name: t.bookLists.pickSearch }), t.common.done];
    },
  },
  'a focus that the plan doesn’t offer': {
    as: 'parent',
    async find(page) {
      await openPage(page, '/plan');
      await button(page, t.planPage.school.adjustCapsule).tap();
      await button(page, t.planPage.customGoal).tap();
      return [page.getByRole('textbox', { name: t.planPage.customGoal }), t.common.save];
    },
  },
  'the minutes of a reading': {
    as: 'parent',
    async find(page) {
      await openPage(page, `/book/${BOOK}`);
      await page.getByRole('button', { name: t.logsTitle }).tap();
      await button(page, t.bookHome.logOnce).tap();
      await button(page, t.durationCustom).tap();
      const title = page.getByRole('heading', { name: t.logPromptTitle });
      return [page.getByLabel(t.minutesPh), t.common.ok, title];
    },
  },
};

for (const [name, { as, find }] of Object.entries(FIELDS)) {
  test(`${name} can be seen above the keyboard and the page’s button`, async () => {
    const app = await startApp({ sample: as === 'parent', dev: as === 'parent' });
    const { context, page } = await openPhone();
    try {
      const screen = await context.newCDPSession(page);
      const insets = { top: NOTCH, bottom: 34 };
      await screen.send('Emulation.setSafeAreaInsetsOverride', { insets });
      await page.addInitScript(coverByKeyboard, KEYBOARD);
      if (as === 'parent') {
        await page.goto(app.url);
        await getIn(page, as);
      }
      const [field, action, title] = await find(page, app.url);
      await field.waitFor();
      const isNote = await field.evaluate((box) => box.matches('textarea'));
      if (!(await field.evaluate((box) => box === document.activeElement))) {
        await lower(field);
        await field.tap();
      }
      // A note grows with its lines.
      for (const text of isNote ? [TEXT, `${TEXT}\n`.repeat(6)] : [TEXT]) {
        await write(field, text);
        await seesAbove(field, button(page, action));
      }
      // Whoever taps into the text to mend it goes on typing there.
      await field.tap();
      await page.waitForTimeout(500);
      await seesAbove(field, button(page, action));
      await title?.scrollIntoViewIfNeeded();
      assert(!title || (await title.boundingBox())!.y >= NOTCH, 'the title is out of reach');
    } finally {
      await context.close();
      await app.close();
    }
  });
}

test('what is typed on a sheet leaves the page below it where it is', async () => {
  const app = await startApp();
  const { context, page } = await openPhone();
  try {
    await page.addInitScript(coverByKeyboard, KEYBOARD);
    await page.goto(app.url);
    await giveConsent(page);
    const toggle = page.getByText('EN', { exact: true });
    const place = await toggle.boundingBox();
    await button(page, t.loginPage.linkChildDevice).tap();
    await button(page, t.loginPage.pairConfirm).waitFor();
    // Gives the sheet and the keyboard time to rise: that is when the page below could move.
    await page.waitForTimeout(1500);
    assert.deepEqual(await toggle.boundingBox(), place);
  } finally {
    await context.close();
    await app.close();
  }
});
