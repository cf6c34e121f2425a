import { notify } from '@/capsule';
import { discardPageEvidenceDraft } from '@/jobs/kept-pages';
import { retryPageEvidenceInBackground } from '@/jobs/page-evidence';
import { IconCamera } from '@/ui/icons';

import { type BookPage, type LivePage } from '../page/book-page';
import { isThin } from '../page/is-thin';

/** If too little is published about the book, the page for the photos says so. */
const openShots = ({ insight, sheets }: BookPage) =>
  sheets.open('shots', { purpose: insight && isThin(insight) ? 'pages' : 'first' });

async function sendAgain(page: LivePage): Promise<void> {
  if (await retryPageEvidenceInBackground(page.id)) return;
  notify(page.t.pageEvidence.retryGone, { tone: 'error' });
  if (await page.isFree()) openShots(page);
}

async function shootAnew(page: LivePage): Promise<void> {
  await discardPageEvidenceDraft(page.id);
  if (await page.isFree()) openShots(page);
}

/**
 * Lets the user photograph pages of the book. If earlier photos still wait on the phone, the app
 * first asks whether to send those.
 */
export function photographPages(page: BookPage): void {
  const { pageDraftCount, run, t } = page;
  const { pageEvidence: says } = t;
  if (pageDraftCount === 0) {
    openShots(page);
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
