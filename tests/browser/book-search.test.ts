import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { button, getIn, goBack, openPage } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';

const { webSearch, nameScan } = strings('en');

test('a scanned barcode gets the name of a book that was found outside the catalogue', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await openPage(page, '/book-search?from=scan&scanIsbn=9799900000018&q=dinosaur');
    await button(page, webSearch.more).tap();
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
    await goBack(page);
    await page.waitForURL(app.url + '/');
  } finally {
    await context.close();
    await app.close();
  }
});
