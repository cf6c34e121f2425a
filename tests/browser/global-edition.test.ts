/*
 * Signs up families in a real browser against a service started with `dev: false`, then checks the
 * service's own database or a downloaded file. The first test reads the invite code that one
 * sign-up left in `families` and gives it to a second phone. The second test changes a book's row
 * before its page opens. Both close the browsers before the service, even after a failure.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { ENTRIES, idOf } from '../../service/catalogue/books';
import { button, signUp } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';

const { bookShare, weekShare } = strings('en');
const [{ key }] = ENTRIES;

test('who is invited by a link signs up into that family', async () => {
  const app = await startApp({ dev: false });
  const { db } = app.service;
  const [mum, dad] = [await openPhone(), await openPhone()];
  try {
    await signUp(mum.page, app.url);
    const family = db.get<{ id: string; invite_code: string }>('SELECT * FROM families')!;
    await signUp(dad.page, app.url, { email: 'dad@example.com', invite: family.invite_code });
    const members = db.all('SELECT * FROM members WHERE family_id = ?', family.id);
    assert.equal(members.length, 2);
  } finally {
    await mum.context.close();
    await dad.context.close();
    await app.close();
  }
});

test('a family abroad signs up by e-mail, without a code, and shares a cover of another site', async () => {
  const app = await startApp({ dev: false });
  const elsewhere = app.api.replace('127.0.0.1', 'localhost');
  app.service.db.run(
    'UPDATE books SET family_id = NULL, cover_url = ? || cover_url WHERE id = ?',
    elsewhere,
    idOf(key),
  );
  const { context, page } = await openPhone();
  try {
    await signUp(page, app.url);

    await page.goto(`${app.url}/book/${idOf(key)}`);
    await button(page, bookShare.title).tap();
    // Waiting begins before the tap, because a download that starts earlier would be missed.
    const image = page.waitForEvent('download');
    await button(page, weekShare.share).tap();
    assert.match((await image).suggestedFilename(), /\.png$/);
  } finally {
    await context.close();
    await app.close();
  }
});
