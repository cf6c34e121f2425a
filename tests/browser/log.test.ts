import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type Page } from 'playwright-core';

import { strings } from '@/strings';

import { idOf } from '../../service/catalogue/books';
import { button, focusedDialog, getIn, openPage, reload, tab } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');
const log = t.logsPage;
const { coread } = t;
const BABY_BOOK = '面条有多长';

async function withParent(act: (page: Page) => Promise<void>): Promise<void> {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await act(page);
  } finally {
    await context.close();
    await app.close();
  }
}

const openLog = async (page: Page) => {
  await tab(page, 'logs').tap();
  await page.getByText(log.recent, { exact: true }).waitFor();
};

/** How many readings with a grown-up the log counts. */
const countTogether = async (page: Page): Promise<number> => {
  const chip = page.getByRole('button', { name: new RegExp(`^${log.filterTogether} \\d+$`) });
  return Number((await chip.innerText()).replace(/\D/g, ''));
};

/** Skips the question how the child liked the book. If a celebration comes first, closes that. */
async function passQuestions(page: Page): Promise<void> {
  const skip = button(page, t.reaction.skip);
  const until = Date.now() + 60_000;
  while (!(await skip.isVisible())) {
    assert(Date.now() < until, 'Nobody asked how the child liked the book');
    await button(page, t.common.cancel)
      .tap({ timeout: 500 })
      .catch(() => {});
  }
  // A busy browser takes a tap for a long press now and then.
  while (await skip.isVisible()) {
    assert(Date.now() < until, 'The question stays');
    await skip.tap({ timeout: 1000 }).catch(() => {});
    await page.waitForTimeout(500);
  }
}

test('yesterday’s reading is logged in two taps, moved to a sibling and deleted', () =>
  withParent(async (page) => {
    await openLog(page);
    await page.getByText(t.milestones.backfill).tap();
    // This book was never read to this child, so the app will ask how it was.
    await page.getByLabel(log.backfillSearch).fill(BABY_BOOK);
    await page.getByRole('button', { name: BABY_BOOK }).tap();
    // The focus stays in the sheet, although the tapped book has made way for the form.
    await focusedDialog(page);
    await button(page, 'Log for yesterday').tap();
    await passQuestions(page);

    const yesterday = page.getByRole('button', { name: /Yesterday 20:30/ });
    await yesterday.tap();
    const readers = page.getByRole('group', { name: log.fieldChild });
    await readers.getByText('果果').tap();
    await button(page, t.common.save).tap();
    await yesterday.waitFor({ state: 'hidden' });
    // Until the sheet is gone, it has buttons with the children's names, as the page does.
    await readers.waitFor({ state: 'hidden' });

    await button(page, '豆包').tap();
    await button(page, '果果').tap();
    await yesterday.tap();
    await button(page, log.deleteLog).tap();
    await button(page, t.common.del).tap();
    await yesterday.waitFor({ state: 'hidden' });
  }));

test('a reading that a restart interrupts is logged once, with its note and word', () =>
  withParent(async (page) => {
    await openLog(page);
    const before = await countTogether(page);
    const openBook = () => openPage(page, `/coread/${idOf('weather-drizzle')}`);
    await openBook();
    await button(page, coread.start).tap();
    await button(page, coread.addFirstNote).tap();
    await page.getByLabel(coread.noteSheetPh).fill('Ask about the umbrella');
    await button(page, coread.noteSave).tap();
    await page.getByRole('button', { name: /Ask about the umbrella/ }).waitFor();
    await button(page, coread.wordsTab).tap();
    await button(page, coread.addWord).first().tap();
    // Phones end a dictated word with a full stop.
    await page.getByLabel(coread.wordPh, { exact: true }).fill('Umbrella.');
    await button(page, coread.save).tap();
    // The sheet stays for further words.
    await page.getByText('umbrella', { exact: true }).waitFor();
    await page.keyboard.press('Escape');
    await page.getByRole('button', { name: /^umbrella.*n\. / }).waitFor();

    await reload(page);
    await button(page, coread.back).tap();
    await page.getByRole('dialog').getByText(coread.pauseFinish).tap();
    await button(page, coread.back).tap();
    await button(page, coread.finish).tap();
    await button(page, coread.modeTogether).tap();
    await button(page, coread.record).tap();
    await passQuestions(page);
    // The page for reading together has to close before another one opens.
    await page.waitForURL(({ pathname }) => !pathname.startsWith('/coread'));
    await openPage(page, '/logs');
    await page.getByText(log.recent, { exact: true }).waitFor();
    await eventually(async () => assert.equal(await countTogether(page), before + 1));
  }));
