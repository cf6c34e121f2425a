/*
 * Checks that the app keeps working when the browser's translation rewrites its texts. `translate`
 * runs inside the page and swaps each text for an element, again after every change, while the
 * test switches between children, changes a book in the service and shares a picture. What the
 * page shows has to follow each time.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { updateBook } from '../../service/books/catalogue';
import { signIn } from '../../service/test-client';
import { button, getIn, openPage } from './enter';
import { openPhone } from './open';
import { raise } from './shelf-page';
import { startApp } from './start-app';

const t = strings('en');
const UNKNOWN = '9799900000012';
const STYLE = 'https://translator.example/style.css';

/**
 * As browsers do that translate a page, this puts an element in the place of each text, and adds a
 * style sheet of another site.
 */
function translate(style: string): void {
  // The script runs before the app has drawn anything, so it watches the whole document. Its own
  // changes wake it again, but texts already inside a `FONT` are skipped, so it comes to rest.
  new MutationObserver(() => {
    const root = document.getElementById('root');
    if (!root) return;
    if (!document.querySelector(`[href="${style}"]`)) {
      const link = document.createElement('link');
      document.head.append(Object.assign(link, { rel: 'stylesheet', href: style }));
    }
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    // The texts are collected first, since replacing the walker's current node would take it out
    // of the tree and end the walk early.
    const texts: Text[] = [];
    while (walker.nextNode()) texts.push(walker.currentNode as Text);
    for (const text of texts) {
      if (text.parentElement!.tagName === 'FONT') continue;
      const font = document.createElement('font');
      font.textContent = text.data;
      text.replaceWith(font);
    }
  }).observe(document, { childList: true, subtree: true, characterData: true });
}

test('a page that the browser translates goes on showing what is true, and its pictures can be shared', async () => {
  const app = await startApp({ sample: true });
  const dad = await signIn(app, '13800000002');
  const { book } = (await dad.post('/books/scan', { isbn: UNKNOWN })).body;
  const { context, page } = await openPhone();
  const fits = (child: string) => page.getByText(t.home.chipFit(child, 0)).last().waitFor();
  try {
    await page.route(STYLE, (route) => route.fulfill({ contentType: 'text/css', body: 'a {}' }));
    // The function is sent to the page as text, so it can't see this module's constants and gets
    // the address as an argument.
    await page.addInitScript(translate, STYLE);
    await page.goto(app.url);
    await getIn(page, 'parent');
    await raise(page);
    await fits('豆包');
    await button(page, '豆包').tap();
    await button(page, '果果').tap();
    await fits('果果');

    await openPage(page, `/book/${book.id}`);
    await page.getByText(t.badgePending, { exact: true }).first().waitFor();
    // The title changes only in the service's database, so the open page can learn of it only by a
    // sync.
    updateBook(app.service.db, book.id, { title: 'The Bear’s Day', ai_status: 'none' });
    // The phone syncs when its connection is back.
    await context.setOffline(true);
    await context.setOffline(false);
    await page.getByText('The Bear’s Day', { exact: true }).last().waitFor();

    await button(page, t.bookShare.title).tap();
    const image = page.waitForEvent('download');
    await button(page, t.weekShare.share).tap();
    assert.match((await image).suggestedFilename(), /\.png$/);
  } finally {
    await context.close();
    await app.close();
  }
});
