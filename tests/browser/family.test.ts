import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type BrowserContext, type Page } from 'playwright-core';

import { type FamilyMember } from '@/api/wire/family';
import { strings } from '@/strings';

import { ENTRIES, idOf, isbnOf } from '../../service/catalogue/books';
import { SAMPLE_PHONE } from '../../service/sample/cast';
import { type Person, signIn } from '../../service/test-client';

import { button, enterAsGuest, getIn, giveConsent, goBack, signInByCode, tab } from './enter';
import { eventually } from './eventually';
import { openPhone, type View } from './open';
import { readQrCode } from './read-qr-code';
import { countBooks, raise, subTab } from './shelf-page';
import { startApp } from './start-app';

const t = strings('en');

/** Signs in the sample family's members with these phone numbers, each on a separate phone. */
async function withPhones(
  numbers: string[],
  act: (app: Awaited<ReturnType<typeof startApp>>, ...pages: Page[]) => Promise<void>,
  view: View = {},
): Promise<void> {
  const app = await startApp({ sample: true });
  const contexts: BrowserContext[] = [];
  try {
    const pages: Page[] = [];
    for (const number of numbers) {
      const { context, page } = await openPhone(view);
      contexts.push(context);
      pages.push(page);
      await page.goto(app.url);
      await getIn(page, 'parent', 'en', number);
    }
    await act(app, ...pages);
  } finally {
    for (const context of contexts) await context.close();
    await app.close();
  }
}

test('two parents change the shelf, one of them offline, and both end with the same', () =>
  withPhones(['13800000001', '13800000002'], async (_, mum, dad) => {
    for (const page of [mum, dad]) await raise(page);
    const [shelved, away] = await countBooks(mum);

    await mum.context().setOffline(true);
    await mum
      .getByRole('button', { name: new RegExp(`^${t.home.chipBorrowed(0).slice(0, -1)}`) })
      .tap();
    await button(mum, t.awayBatch.tidy).tap();
    await mum.getByRole('checkbox').nth(0).tap();
    await mum.getByRole('checkbox').nth(1).tap();
    await button(mum, t.awayBatch.actionBulkReturn).tap();
    await subTab(mum, new RegExp(`^Shelf ${shelved - 2}$`)).waitFor();

    await subTab(dad, /^Not on/).tap();
    await dad.getByRole('button', { name: t.home.restore }).first().tap();
    await subTab(dad, new RegExp(`^Shelf ${shelved + 1}$`)).waitFor();

    await mum.context().setOffline(false);
    for (const page of [mum, dad]) {
      await page.reload();
      await raise(page);
      await subTab(page, new RegExp(`^Shelf ${shelved - 1}$`)).waitFor();
    }
    for (const page of [mum, dad]) {
      assert.deepEqual(await countBooks(page), [shelved - 1, away + 1]);
    }
  }));

test('who joins by invitation sees the books once a parent has agreed', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    const mum = await signIn(app, SAMPLE_PHONE);
    const family = async () => (await mum.get('/me')).body.family;
    const { invite_code: code } = await family();
    const field = page.getByLabel(t.loginPage.fieldInvite);
    // In a chat's own browser, the visitor has followed the link as far as the sign-in page. From
    // there, they go on in this one, which is new to the app.
    await page.goto(`${app.url}/login?code=${code}`);
    await giveConsent(page);
    assert.equal(await field.inputValue(), code);
    // The same goes for a browser in which they have looked around as a guest.
    await enterAsGuest(page);
    // The sheet that has just closed takes a step back in the browser's history. At the wrong moment,
    // that step cancels the opening of another page.
    await eventually(async () => void (await page.goto(`${app.url}/login?code=${code}`)));
    await button(page, t.loginPage.guestEnter).waitFor();
    assert.equal(await field.inputValue(), code);
    await page.goto(`${app.url}/?code=${code}`);
    await page.waitForURL('**/login?*');
    // Phones may load the page again while the user reads the text message.
    await page.reload();
    await signInByCode(page, 'en', '13800000009');
    await page.getByLabel(t.welcome.nameLabel).fill('小姨');
    await button(page, t.welcome.next).tap();
    await page.getByLabel(t.familyPage.joinCustomLabel).fill('Aunt');
    await button(page, t.familyPage.joinBtn('Aunt')).tap();
    const child = button(page, '豆包');
    await tab(page, 'shelf').waitFor();
    await page.waitForTimeout(1000);
    assert.equal(await child.count(), 0);

    const { members } = await family();
    const waiting = members.find((member: FamilyMember) => member.membership_status === 'pending');
    assert.equal(waiting.relation, 'Aunt');
    await mum.post(`/family/members/${waiting.id}/approve`);
    await child.waitFor();
    await raise(page);
    await subTab(page, /^Shelf [1-9]/).waitFor();

    // After a sign-out, this address is an old bookmark, and its code must not be filled in.
    await page.goto(`${app.url}/settings`);
    await button(page, t.settingsPage.logout).tap();
    await button(page, t.settingsPage.logoutConfirm).tap();
    await button(page, t.loginPage.guestEnter).waitFor();
    await page.goto(`${app.url}/login?code=MMYJT2AK`);
    await button(page, t.loginPage.guestEnter).waitFor();
    assert.equal(await field.count(), 0);
  } finally {
    await context.close();
    await app.close();
  }
});

const AUNT = '13800000009';
const GRANDPA = '13800000003';

/** Somebody with an account taps a link on a phone on which nobody is signed in. */
async function follow(
  phone: string,
  linkOf: (inviteCode: string) => string,
  see: (page: Page, visitor: Person) => Promise<unknown>,
): Promise<void> {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    const mum = await signIn(app, SAMPLE_PHONE);
    const visitor = await signIn(app, phone);
    // Uses the account once, some milliseconds after the sign-up. Otherwise the app would welcome its
    // user as a new one.
    await page.waitForTimeout(20);
    await visitor.get('/me');
    const { family } = (await mum.get('/me')).body;
    await page.goto(app.url + linkOf(family.invite_code));
    await giveConsent(page);
    await signInByCode(page, 'en', phone);
    await see(page, visitor);
  } finally {
    await context.close();
    await app.close();
  }
}

test('an invitation leads who has an account already to the family', () =>
  follow(
    AUNT,
    (code) => `/?code=${code}`,
    async (page, aunt) => {
      const { joinCodePh, joinSheetTitle, joinSubmit, shareText } = t.familyPage;
      const sheet = page.getByRole('dialog', { name: joinSheetTitle });
      const field = sheet.getByLabel(joinCodePh);
      const code = await field.inputValue();
      // The browser may load the page again later. Then it must not open the link once more.
      const { origin } = new URL(page.url());
      await page.goto(`${origin}/?code=${code}`);
      await page.waitForURL('**/family?code=*');
      await goBack(page);
      await page.waitForURL(`${origin}/`);

      await page.goto(`${origin}/?code=${code}`);
      await field.selectText();
      // Pasted as a whole, the invitation gives the same code.
      await page.keyboard.insertText(shareText('豆包家', code));
      assert.equal(await field.inputValue(), code);
      await sheet.getByRole('button', { name: joinSubmit, exact: true }).tap();
      await page.waitForURL('**/join-family');
      assert.deepEqual((await aunt.get('/me')).body.invites, []);
    },
  ));

test('the link of one’s own family asks nobody to join it, not even for a moment', () =>
  follow(
    SAMPLE_PHONE,
    (code) => `/?code=${code}`,
    async (page) => {
      const { joinSheetTitle, familySettingsSection, inviteBtn, copyText, copied } = t.familyPage;
      const first = page.getByText(joinSheetTitle).or(page.getByText(familySettingsSection));
      assert.notEqual(await first.first().textContent(), joinSheetTitle);
      // The invitation that the user hands on has the address of this service.
      await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
      await button(page, inviteBtn).tap();
      await button(page, copyText).tap();
      await button(page, copied).waitFor();
      const invitation = await page.evaluate(() => navigator.clipboard.readText());
      const { origin } = new URL(page.url());
      assert.ok(invitation.includes(`${origin}/?code=`), invitation);
      // From now on, the link only opens the app.
      await page.goto(/http\S+/.exec(invitation)![0]);
      await page.waitForURL(`${origin}/`);
      await assert.rejects(page.waitForURL('**/family?*', { timeout: 5000 }));
    },
  ));

test('the link to set up a child’s device says whom to ask, where the user may not do it', () =>
  follow(
    GRANDPA,
    () => '/?setup=child',
    (page) => page.getByText(t.kidEntry.askAdmin(['妈妈', '爸爸'])).waitFor(),
  ));

/** A browser that can share. It keeps what has been shared. */
const SHARING = `
  navigator.canShare = () => true;
  navigator.share = async ({ files: [file], text }) => {
    const picture = String.fromCharCode(...new Uint8Array(await file.arrayBuffer()));
    self.shared = { picture: btoa(picture), text };
  };`;

test('an invitation can be scanned where the browser darkens pages, and is shared with its link', () =>
  withPhones(
    [SAMPLE_PHONE],
    async ({ url }, mum) => {
      await mum.addInitScript(SHARING);
      await mum.goto(`${url}/family`);
      const { inviteBtn, shareBtn, qrTitle } = t.familyPage;
      await button(mum, inviteBtn).tap();
      await button(mum, shareBtn).tap();
      const shared = await mum.waitForFunction<{ picture: string; text: string }>('self.shared');
      const { picture, text } = await shared.jsonValue();
      const link = /\S+$/.exec(text)![0];
      assert.match(link, /\/\?code=\w{8}$/);
      assert.equal(await readQrCode(Buffer.from(picture, 'base64')), link);

      await mum.goto(`${url}/family`);
      await button(mum, qrTitle).tap();
      await mum.getByRole('img', { name: qrTitle }).waitFor();
      await eventually(async () => assert.equal(await readQrCode(await mum.screenshot()), link));
    },
    { args: ['--enable-features=WebContentsForceDark'] },
  ));

/** Android's web view, in which chat programs open links: it can't share, save or copy. */
const CHAT_BROWSER = `
  const { userAgent, clipboard } = navigator;
  Object.defineProperty(navigator, 'userAgent', { value: userAgent.replace(')', '; wv)') });
  clipboard.writeText = () => Promise.reject(new DOMException('Refused', 'NotAllowedError'));`;

test('in a chat’s own browser, an invitation can’t be shared, but copied', () =>
  withPhones(['13800000001'], async ({ url }, mum) => {
    await mum.context().grantPermissions(['clipboard-read']);
    await mum.addInitScript(CHAT_BROWSER);
    await mum.goto(`${url}/family`);
    const { inviteBtn, shareBtn, copyText, copied } = t.familyPage;
    await button(mum, inviteBtn).tap();
    await button(mum, shareBtn).tap();
    // The notice has the words of the button that copies the message, and looks like it. So the
    // message is copied at once.
    await Promise.all([
      button(mum, copied).waitFor(),
      mum.getByRole('status').filter({ hasText: copyText }).waitFor(),
    ]);
    assert.match(await mum.evaluate(() => navigator.clipboard.readText()), /\/\?code=\w{8}$/);
  }));

test('a shared book opens once the visitor has signed in', () =>
  follow(
    AUNT,
    () => `/b?b=${isbnOf(ENTRIES[0])}`,
    (page) => page.waitForURL(`**/book/${idOf(ENTRIES[0].key)}?*`),
  ));

/** The app goes out of sight and comes back. */
const leaveAndReturn = (page: Page) =>
  page.evaluate(() => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }
  });

test('the family that guests visit reads on from week to week', async () => {
  const app = await startApp();
  const { context, page } = await openPhone();
  const haveRead = (times: number) =>
    page.getByRole('button', { name: new RegExp(`${times}/5 reads`) }).last();
  try {
    await page.clock.install({ time: new Date('2026-03-05T18:00:00') });
    await page.goto(app.url);
    await giveConsent(page);
    await enterAsGuest(page);
    await haveRead(4).waitFor();

    await page.clock.setSystemTime(new Date('2026-03-11T18:00:00'));
    await leaveAndReturn(page);
    await haveRead(2).waitFor();
  } finally {
    await context.close();
    await app.close();
  }
});
