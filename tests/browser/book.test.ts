/*
 * Follows a book's page through notes, removal, layout, a closed database, one-time addresses and
 * a lost connection. Each test runs inside `withBook`, which gives it a fresh app and phone with a
 * parent signed in, so no test sees what another has changed. Most of them open the book by
 * `openPage`, which changes the route without loading the document again. That is what lets the
 * offline test move between pages, and what keeps the altered workers alive in the test of the
 * closed library.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type Page } from 'playwright-core';

import { strings } from '@/strings';

import { idOf } from '../../service/catalogue/books';
import { button, getIn, goBack, openPage, reload } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { raise } from './shelf-page';
import { startApp } from './start-app';

const t = strings('en');
const ID = idOf('adun-letter');
const BOOK = `/book/${ID}`;

/** Finds a heading by its whole text, since a sheet and the page below it have several. */
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });

/**
 * Hands over the page only once the child's button is there, so `act` starts from a first page
 * that has its data. The phone and the app are closed even if `act` throws.
 */
async function withBook(act: (page: Page, url: string) => Promise<void>): Promise<void> {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, '豆包').waitFor();
    await act(page, app.url);
  } finally {
    await context.close();
    await app.close();
  }
}

test('a book is read, gets a note, leaves the shelf and comes back', () =>
  withBook(async (page) => {
    await openPage(page, BOOK);
    await button(page, t.bookHome.noteAdd).tap();
    await page.getByRole('textbox').last().fill('Ask what the leaf says');
    await page.keyboard.press('Escape');
    // The next step takes the last text box on the page. While the old sheet is still there, that
    // could be the wrong one.
    await heading(page, t.notes.sheetTitle).waitFor({ state: 'detached' });

    await button(page, t.bookHome.noteAdd).tap();
    await page.getByRole('textbox').last().fill('Ask what the feather says');
    await button(page, t.common.save).tap();
    // A count of one shows that the note dismissed with Escape was not kept and that only the
    // second one was saved.
    await page.getByText(t.bookHome.notes(1)).waitFor();

    await button(page, t.menuMore).tap();
    await page.getByRole('dialog').getByRole('button', { name: t.removeFromShelf }).tap();
    await page.getByRole('button', { name: t.awayReasonGiven }).last().tap();
    await button(page, t.restoreShelf).tap();
    await button(page, t.bookHome.locationUpdate).waitFor();
  }));

test('what lies behind an open book stays as it was drawn', () =>
  withBook(async (page) => {
    await raise(page);
    const tabs = page.locator('[role="tablist"]').last();
    const before = await tabs.innerHTML();
    await page.getByRole('button', { name: /^阿墩不想搬家/ }).tap();
    await button(page, t.bookHome.logOnce).waitFor();
    // If the tabs were drawn again, it would happen within this time.
    await page.waitForTimeout(1000);
    // The tabs are out of sight but still in the document. If they had been removed, reading their
    // markup below would wait for them in vain.
    assert.equal(await tabs.isVisible(), false);
    assert.equal(await tabs.innerHTML(), before);
  }));

test('on a small phone, a long reading level is written smaller instead of breaking', () =>
  withBook(async (page) => {
    await page.setViewportSize({ width: 320, height: 640 });
    await openPage(page, `/book/${idOf('pip-boat')}`);
    // A label that breaks into two lines is taller than one that does not, so equal heights show
    // that the long level still fits on one line.
    const heightOf = async (level: string) =>
      (await page.getByText(level, { exact: true }).boundingBox())!.height;
    await eventually(async () => assert.equal(await heightOf('Yellow'), await heightOf('140L')));
  }));

/**
 * Closes the database, as Safari does when a page has rested for long. Here it happens while `text`
 * is being written.
 */
async function closeLibrary(page: Page, text: string): Promise<void> {
  // Reaches only the workers that run at this moment, so it must come after the app has started
  // them and before the text is saved. The text goes in as an argument because the function runs
  // inside the worker and can't see variables from here.
  for (const worker of page.workers()) {
    await worker.evaluate((last) => {
      const { prototype } = Reflect.get(globalThis, 'FileSystemSyncAccessHandle');
      const { write } = prototype;
      prototype.write = function (written: Uint8Array, ...asked: unknown[]) {
        if (new TextDecoder().decode(written).includes(last)) this.close();
        // The original write still runs, now on a closed handle, so it throws just as it would in
        // a page whose database was closed. Writes without the text go through unchanged.
        return write.call(this, written, ...asked);
      };
    }, text);
  }
}

test('a note that finds the library closed is not lost without a word', () =>
  withBook(async (page) => {
    const note = 'Ask what the feather says';
    await closeLibrary(page, note);
    await openPage(page, BOOK);
    await button(page, t.bookHome.noteAdd).tap();
    await page.getByRole('textbox').last().fill(note);
    await button(page, t.common.save).tap();
    await page.getByText(t.noLibrary.unsaved).first().waitFor();
    assert.equal(await page.evaluate(() => sessionStorage.length), 0);
  }));

test('what an address asks for is done once, and the way back closes it', () =>
  withBook(async (page, url) => {
    await page.goto(`${url}${BOOK}?report=1`);
    const report = heading(page, t.reportModal.title);
    await report.waitFor();
    // The request leaves the address while the sheet is open. That is why the reload further down
    // has nothing left to repeat.
    await page.waitForURL(url + BOOK);
    await goBack(page);
    await report.waitFor({ state: 'detached' });
    assert.equal(new URL(page.url()).pathname, BOOK);

    await reload(page);
    await button(page, t.menuMore).waitFor();
    // Gives a sheet that opens late the time to appear. Without the pause, the count could be zero
    // merely because it was taken too early.
    await page.waitForTimeout(1000);
    assert.equal(await report.count(), 0);
  }));

test('without the service a page shows what the phone knows, or says that it knows nothing', () =>
  withBook(async (page) => {
    // Opens a book first, since the browser may not have loaded the code of these pages yet.
    await openPage(page, `/book/${idOf('adun-awake')}`);
    await heading(page, '阿墩睡不着').waitFor();
    await page.context().setOffline(true);
    await openPage(page, BOOK);
    await heading(page, '阿墩的第一封信').waitFor();
    // No book of the sample has this id, so the phone has nothing stored to show and the page must
    // name the lost connection instead.
    await openPage(page, '/book/00000000-0000-4000-8000-000000000000');
    await page.getByText(t.errors.offline).waitFor();
    await button(page, t.common.back).waitFor();
  }));
