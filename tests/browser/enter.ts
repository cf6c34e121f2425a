import { type Page } from 'playwright-core';

import { ENTRY_DAYS } from '@/insights/month/months';
import { strings } from '@/strings';

import { SAMPLE_PHONE } from '../../service/sample/cast';

type Lang = 'zh' | 'en';
export type Visitor = 'parent' | 'guest';

/** The button in front, where two pages have one of the same name. */
export const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).last();

/** The first page's own button. The capsule may have the same name, but without the comma. */
export const scanToRead = (page: Page) =>
  page.getByRole('button', { name: `${strings('en').capsule.actionScanRead}, ` });

/** Waits until a dialog has the focus, a moment after it appears. Before that, it gets no keys. */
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
  // The capsule first shows a notice with the code. After a tap on that, it offers to sign in.
  await page
    .getByRole('button', { name: t.devCode('') })
    .last()
    .tap();
  await button(page, t.submitSms).tap();
}

/**
 * Signs up in the global edition, which asks for an e-mail address: from the first start, or the
 * link of an invitation, to the welcome page.
 */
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

/**
 * In the first week of a month, the capsule announces last month's reports soon after the sign-in.
 * A tap on the capsule's button at that moment would open the reports instead, so this waits until
 * the notice has gone.
 */
async function passReports(page: Page, lang: Lang): Promise<void> {
  // A test may have set another date for the page.
  const [day, month] = await page.evaluate(() => {
    const today = new Date();
    return [today.getDate(), today.getMonth()] as const;
  });
  if (day > ENTRY_DAYS) return;
  const notice = page.getByRole('button', { name: strings(lang).monthReport.receipt(month || 12) });
  // A busy machine may need long to get there.
  await notice.waitFor().catch(() => {});
  await notice.waitFor({ state: 'hidden' });
}

/** From the first start to the four tabs. */
export async function getIn(
  page: Page,
  as: Visitor,
  lang: Lang = 'en',
  phone = SAMPLE_PHONE,
): Promise<void> {
  await giveConsent(page, lang);
  if (as === 'guest') return enterAsGuest(page, lang);
  await signInByCode(page, lang, phone);
  await tab(page, 'shelf', lang).waitFor();
  await passReports(page, lang);
}

/** Opens a page over the one in front. A reload would end a guest's visit. */
export const openPage = (page: Page, route: string): Promise<void> =>
  page.evaluate(async (to) => {
    const { href } = new URL(to, location.href);
    history.pushState(null, '', to);
    // If a sheet has just closed, the app first leaves the sheet's entry in the history.
    while (location.href !== href) await new Promise(requestAnimationFrame);
    dispatchEvent(new PopStateEvent('popstate'));
  }, route);

/**
 * Goes back after a pause, as people do. By then the page has come to rest, and the browser's
 * history knows of the sheets on it.
 */
export async function goBack(page: Page): Promise<void> {
  await page.waitForTimeout(1000);
  await page.goBack();
}

/**
 * Reloads after a pause, as people do. A sheet that has just closed takes a step back in the browser's
 * history, and that step would cancel the reload.
 */
export async function reload(page: Page): Promise<void> {
  await page.waitForTimeout(1000);
  await page.reload();
}
