/*
 * Follows a new family through sign-up, the first scanned book and a search by name, on a service
 * started with `dev: false`. The page is worked as a user would, while the test reads and changes
 * the service's database directly: to find the book that the scan created, and later to store the
 * result of an analysis that nothing here would deliver. Two checks expect that something is not
 * offered, and each comes after a wait for another part of the same page.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { getBook, updateBook } from '../../service/books/catalogue';
import { button, signUp, tab } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';
import { steerCamera } from './steered-camera';

const t = strings('en');
const UNKNOWN = '9799900000012';

test('a family without a language model names its books by hand, and is offered nothing that takes one', async () => {
  const app = await startApp({ dev: false });
  const { db } = app.service;
  const { context, page } = await openPhone();
  const camera = await steerCamera(page);
  // A locator is looked up anew at each use, so this one stands in turn for the parent's name, the
  // child's name and the book's title, whichever text field is last at that moment.
  const typed = page.getByRole('textbox').last();
  const fits = page.getByText(t.home.chipFit('Mia', 0), { exact: true });
  try {
    await signUp(page, app.url);
    await typed.fill('Mum');
    await button(page, t.welcome.next).tap();
    await button(page, t.settingsPage.childProfileConsentAgree).tap();
    await typed.fill('Mia');
    await button(page, t.welcome.addAnother).tap();
    // After a reload the page still knows the child, so nobody adds her once more.
    await page.getByText('Mia', { exact: true }).waitFor();
    await page.reload();
    await typed.fill('Mum');
    await button(page, t.welcome.next).tap();
    await page.getByText('Mia', { exact: true }).waitFor();
    await button(page, t.welcome.start).tap();

    // The page's own button: the capsule offers the same, but only until the page is drawn.
    await page.getByRole('button', { name: `${t.capsule.actionInventory}, ` }).tap();
    await button(page, t.shelfSpots.skipScan).tap();
    await button(page, t.byHand.entryFallback).waitFor();
    // This service can't look up unknown books, so the app offers at once to type the name.
    await camera.show(UNKNOWN);
    await button(page, t.byHand.type).tap();
    // The scan has already stored a row for the barcode, before the book has a title. Its id is
    // kept to check the title and to add the insight below.
    const { id } = db.get<{ id: string }>('SELECT id FROM books WHERE isbn = ?', UNKNOWN)!;
    await typed.fill('The Bear’s Day');
    await button(page, t.common.ok).tap();
    await page.getByText('The Bear’s Day · Added').waitFor();
    assert.equal(getBook(db, id)?.title, 'The Bear’s Day');

    await page.goto(`${app.url}/book-search?from=scan&q=Red+Scarf`);
    await button(page, t.webSearch.useTyped('Red Scarf')).tap();
    await page.waitForURL('**/book/**');
    await page.getByText(t.bookHome.offShelfTitle).waitFor();
    // `count` doesn't wait, so on a page that is still loading it would give 0 for the wrong
    // reason. The wait above rules that out.
    assert.equal(await button(page, t.notAnalyzedCard.action).count(), 0);

    await page.goto(app.url);
    await tab(page, 'shelf').waitFor();
    await page.getByText(t.home.chipUnread, { exact: true }).waitFor();
    // Without an insight no book can be said to suit the child. The chip for unread books is
    // awaited first, so that the row of chips is known to be drawn.
    assert.equal(await fits.count(), 0);
    const insight = JSON.stringify({ listen_age: { min: 3, max: 5 } });
    // Takes the place of a finished analysis. The chip that was absent a moment ago must then
    // appear after a reload, which also proves that the check above looked for the right text.
    updateBook(db, id, { insight, ai_status: 'done' });
    await page.reload();
    await fits.waitFor();
  } finally {
    await context.close();
    await app.close();
  }
});
