import { notify } from '@/capsule';
import { discardPageEvidenceDraft } from '@/jobs/kept-pages';
import { retryPageEvidenceInBackground } from '@/jobs/page-evidence';
import { IconCamera } from '@/ui/icons';

import { type BookPage, type LivePage } from '../page/book-page';

async function sendAgain(page: LivePage): Promise<void> {
  if (await retryPageEvidenceInBackground(page.id)) return;
  notify(page.t.pageEvidence.retryGone, { tone: 'error' });
  if (await page.isFree()) page.sheets.open('shots', { purpose: 'pages' });
}

async function shootAnew(page: LivePage): Promise<void> {
  await discardPageEvidenceDraft(page.id);
  if (await page.isFree()) page.sheets.open('shots', { purpose: 'pages' });
}

/**
 * Lets the user photograph pages of the book. If earlier photos still wait on the phone, the app
 * first asks whether to send those.
 */
export function photographPages(page: BookPage, purpose: 'pages' | 'first' = 'pages'): void {
  const { pageDraftCount, run, sheets, t } = page;
  const { pageEvidence: says } = t;
  if (pageDraftCount === 0) {
    sheets.open('shots', { purpose });
    return;
  }
  page.ask({
    title: says.retryTitle,
    intro: says.retryBody(pageDraftCount),
    options: [
      { label: says.retrySubmit, onPress: () => run(sendAgain) },
      { label: says.retryReshoot, icon: <IconCamera />, onPress: () => run(shootAnew) },
    ],
  });
}
