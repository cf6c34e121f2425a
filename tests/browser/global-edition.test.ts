import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { ENTRIES, idOf } from '../../service/catalogue/books';
import { button, giveConsent } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';

const { bookShare, loginPage: t, weekShare } = strings('en');
const [{ key }] = ENTRIES;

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
    await page.addInitScript(() => Object.assign(globalThis, { EDITION: 'global' }));
    await page.goto(app.url);
    await giveConsent(page);
    await button(page, t.linkRegister).tap();
    await page.getByLabel(t.fieldEmail, { exact: true }).fill('mum@example.com');
    await page.getByLabel(t.fieldPassword, { exact: true }).fill('Kpt70419');
    await button(page, t.submitRegister).tap();
    await page.waitForURL('**/welcome');

    await page.goto(`${app.url}/book/${idOf(key)}`);
    await button(page, bookShare.title).tap();
    const image = page.waitForEvent('download');
    await button(page, weekShare.share).tap();
    assert.match((await image).suggestedFilename(), /\.png$/);
  } finally {
    await context.close();
    await app.close();
  }
});
