/*
 * Makes a current Chromium behave like older browsers by changing or deleting built-in functions
 * before the app's code runs. The first part shows that books stored under these conditions
 * survive a reload without the service's API. The second deletes one feature at a time that the
 * app can't do without, and expects a notice in place of the app.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { getIn } from './enter';
import { openPhone } from './open';
import { countBooks, raise } from './shelf-page';
import { startApp } from './start-app';

/**
 * Browsers before 2023 answer these questions about a file later, and refuse to read or write until
 * then. Safari couldn't go through a folder by itself either.
 */
const OLD_FILES = `{
  delete FileSystemDirectoryHandle.prototype[Symbol.asyncIterator];
  const files = FileSystemFileHandle.prototype;
  const open = files.createSyncAccessHandle;
  files.createSyncAccessHandle = async function () {
    const file = await open.call(this);
    let asked = 0;
    for (const name of ['getSize', 'truncate', 'flush', 'close']) {
      const answer = file[name].bind(file);
      file[name] = async (...values) => {
        asked += 1;
        await new Promise((resolve) => setTimeout(resolve, 5));
        asked -= 1;
        return answer(...values);
      };
    }
    for (const name of ['read', 'write']) {
      const act = file[name].bind(file);
      file[name] = (...values) => {
        if (asked > 0) throw new Error('The file is busy');
        return act(...values);
      };
    }
    return file;
  };
}`;

/** Firefox before 119 knows these only as attributes. */
const OLD_ELEMENTS = `for (const name of ['role', 'ariaLabel', 'ariaHidden', 'ariaAtomic'])
  delete Element.prototype[name];`;

test('an old browser keeps the books, and one that is too old says so', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    // Init scripts run in pages but not in workers, and `createSyncAccessHandle` exists only in
    // workers. So `OLD_FILES` is put in front of the worker's own code as it is delivered. While
    // one of the slowed calls is pending, `asked` is above zero and a read or write throws.
    await page.route(/\/worker-\w+\.js$/, async (route) => {
      const script = await route.fetch();
      await route.fulfill({ response: script, body: OLD_FILES + (await script.text()) });
    });
    await page.addInitScript(OLD_ELEMENTS);
    await page.goto(app.url);
    await getIn(page, 'parent');
    await raise(page);
    const books = await countBooks(page);
    // Without this, two empty shelves would count as equal after the reload.
    assert.ok(books[0] > 0);

    // The books that are seen now can only come from the browser's own files.
    await page.route('**/api/**', (route) => route.abort());
    await page.reload();
    await raise(page);
    assert.deepEqual(await countBooks(page), books);
    await page.getByRole('button', { name: /^Language/ }).tap();
    await page.getByRole('dialog', { name: 'Filter by language' }).waitFor();

    // Each round opens a new page and adds the script to that page alone. The changes made to
    // `page` don't apply there, so just one feature is missing each time.
    for (const missing of ['HTMLElement.prototype.inert', 'FileSystemFileHandle']) {
      const older = await context.newPage();
      await older.addInitScript(`delete ${missing}`);
      await older.goto(app.url);
      await older.getByRole('heading', { name: 'This browser is too old' }).waitFor();
      // The notice must replace the app's root element, not merely cover it.
      assert.equal(await older.locator('#root').count(), 0);
    }
  } finally {
    await context.close();
    await app.close();
  }
});
