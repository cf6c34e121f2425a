/*
 * Drives the search page in the two ways a scanned code reaches it: typed as keys into the search
 * box, and carried in the address. Both tests compare the page with the service's own database:
 * the first takes its books from there, the second looks there for the name it has just confirmed.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { button, getIn, goBack, openPage } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';

const { webSearch, nameScan } = strings('en');

test('a hand-held scanner finds one book after another', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await openPage(page, '/book-search');
    const box = page.getByRole('textbox', { name: webSearch.placeholder });
    // Typed keys go to whatever has the focus, so the first code would be lost if typing began
    // before the box had it.
    await box.and(page.locator(':focus')).waitFor();
    // Takes real books from the family's shelf. The condition on `isbn` leaves out rows where it
    // is empty or null, which no scanner could type.
    const books = app.service.db.all<{ isbn: string; title: string }>(
      `SELECT isbn, title FROM books JOIN rows ON book_id = books.id
        WHERE tab = 'family_books' AND NOT deleted AND kind = 'single' AND isbn > '' LIMIT 3`,
    );
    assert.equal(books.length, 3);
    // Some books have their price in the same barcode, in five more digits.
    for (const [price, { isbn, title }] of [
      ['', books[0]],
      ['', books[1]],
      ['51099', books[2]],
    ] as const) {
      // A scanner is a keyboard that leaves no time between its keys.
      await page.keyboard.type(isbn + price);
      await page.keyboard.press('Enter');
      await page.getByRole('button', { name: title }).waitFor();
      // The box must hold just the latest code. If a scan were added to the one before it, the
      // second round would find two codes here.
      assert.equal(await box.inputValue(), isbn + price);
    }
  } finally {
    await context.close();
    await app.close();
  }
});

test('a scanned barcode gets the name of a book that was found outside the catalogue', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await openPage(page, '/book-search?from=scan&scanIsbn=9799900000018&q=dinosaur');
    const isSaid = (text: string) => page.getByRole('status').getByText(text).waitFor();
    // The search first reports no match. Only the tap on the next button brings the three results.
    await isSaid(webSearch.found(0));
    await button(page, webSearch.more).tap();
    await isSaid(webSearch.found(3));
    await button(page, webSearch.pickThis).tap();
    const title = page.getByLabel(nameScan.titlePh, { exact: true });
    await eventually(async () =>
      assert.equal(await title.inputValue(), 'A Dinosaur Is Not a Bookmark'),
    );
    await button(page, nameScan.confirm).tap();
    await page.waitForURL(/\/book\/[\w-]+\?askLeave=1$/);

    const sql = 'SELECT title FROM books WHERE isbn = ?';
    const named = app.service.db.get<{ title: string }>(sql, '9799900000018');
    assert.equal(named?.title, 'A Dinosaur Is Not a Bookmark');
    // The way back from the new book leads to the first page, and not to the search or the naming
    // sheet.
    await goBack(page);
    await page.waitForURL(app.url + '/');
  } finally {
    await context.close();
    await app.close();
  }
});
