import { type Page } from 'playwright-core';

import { strings } from '@/strings';

import { SAMPLE_PHONE } from '../../service/sample/cast';

type Lang = 'zh' | 'en';
export type Visitor = 'parent' | 'guest';

/** The button in front, where two pages have one of the same name. */
export const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).last();

/** The first page's own button: the capsule, which is named alike at times, says no more than that. */
export const scanToRead = (page: Page) =>
  page.getByRole('button', { name: `${strings('en').capsule.actionScanRead}, ` });

/** Keys reach a dialog once it has the focus, a moment after it can be seen. */
export const focusedDialog = (page: Page) =>
  page.getByRole('dialog').and(page.locator(':focus')).waitFor();

type TabName = keyof ReturnType<typeof strings>['tabs'];

export const tab = (page: Page, name: TabName, lang: Lang = 'en') =>
  page.getByRole('tab', { name: strings(lang).tabs[name] });

/** Answers a new phone's questions, as a grown-up, up to the sign-in page. */
export async function giveConsent(page: Page, lang: Lang = 'en'): Promise<void> {
  const { consent, loginPage } = strings(lang);
  await button(page, lang === 'en' ? 'English' : '中文').tap();
  await page.getByRole('button', { name: consent.ageAdult }).tap();
  await button(page, consent.agree).tap();
  await button(page, loginPage.guestEnter).waitFor();
}

/** From the sign-in page to the sample shelf. */
export async function enterAsGuest(page: Page, lang: Lang = 'en'): Promise<void> {
  const { guest, loginPage } = strings(lang);
  await button(page, loginPage.guestEnter).tap();
  await button(page, guest.introConfirm).tap();
  await tab(page, 'shelf', lang).waitFor();
}

/** From the sign-in page, with the code that a service in development fills in. */
export async function signInByCode(
  page: Page,
  lang: Lang = 'en',
  phone = SAMPLE_PHONE,
): Promise<void> {
  const t = strings(lang).loginPage;
  await page.getByLabel(t.fieldPhone, { exact: true }).fill(phone);
  await button(page, t.sendCode).tap();
  // The capsule tells the code first, until it is tapped.
  await page
    .getByRole('button', { name: t.devCode('') })
    .last()
    .tap();
  await button(page, t.submitSms).tap();
}

/** Abroad, where phones ask for an e-mail address: from the first start, or an invitation's link, to the welcome. */
export async function signUp(
  page: Page,
  url: string,
  { email = 'mum@example.com', invite = '' } = {},
): Promise<void> {
  const t = strings('en').loginPage;
  await page.addInitScript(() => Object.assign(globalThis, { EDITION: 'global' }));
  await page.goto(invite ? `${url}/?code=${invite}` : url);
  await giveConsent(page);
  if (!invite) await button(page, t.linkRegister).tap();
  await page.getByLabel(t.fieldEmail, { exact: true }).fill(email);
  await page.getByLabel(t.fieldPassword, { exact: true }).fill('Kpt70419');
  await button(page, t.submitRegister).tap();
  await page.waitForURL('**/welcome');
}

/** From the first start to the four tabs. */
export async function getIn(page: Page, as: Visitor, lang: Lang = 'en'): Promise<void> {
  await giveConsent(page, lang);
  if (as === 'guest') return enterAsGuest(page, lang);
  await signInByCode(page, lang);
  await tab(page, 'shelf', lang).waitFor();
}

/** Opens a page over the one in front. A reload would end a guest's visit. */
export const openPage = (page: Page, route: string): Promise<void> =>
  page.evaluate(async (to) => {
    const { href } = new URL(to, location.href);
    history.pushState(null, '', to);
    // A sheet that has just closed takes its own step in the history first.
    while (location.href !== href) await new Promise(requestAnimationFrame);
    dispatchEvent(new PopStateEvent('popstate'));
  }, route);

/** Nobody leaves a page before it has come to rest, and the history has taken in what lies on it. */
export async function goBack(page: Page): Promise<void> {
  await page.waitForTimeout(1000);
  await page.goBack();
}
