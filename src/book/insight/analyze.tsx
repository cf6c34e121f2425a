/*
 * Starts an evaluation of the book, either at once from published sources or after a question that
 * also offers page photos. Both functions take the whole BookPage, so components hand them to run
 * uncalled. analyzeOnline queues a job and shows a receipt without waiting for a result.
 */
import { enqueueEnrich } from '@/jobs/enrich-queue';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconCamera, IconSearch } from '@/ui/icons';

import { type BookPage } from '../page/book-page';
import { bookReceipt } from '../page/receipt';
import { photographPages } from '../page-shots/photograph-pages';

/** Has the service evaluate the book from what is published about it. */
export function analyzeOnline(page: BookPage): void {
  enqueueEnrich(page.id, page.book.title, true);
  bookReceipt(page, page.t.enrichToast, { tone: 'info' });
}

/** Asks whether to evaluate the book from photographed pages or from what is published. */
export function askToAnalyze(page: BookPage): void {
  const { book, canPageEvidence, run, t } = page;
  // Without page evidence only one way is left, so the question is skipped.
  if (!canPageEvidence) return analyzeOnline(page);
  const { sheetSub, pagesLabel, pagesSub, webLabel, webSub } = t.notAnalyzedCard;
  page.ask({
    title: book.title,
    subtitle: sheetSub,
    thumb: <CoverThumb uri={book.cover_url} title={book.title} width={40} radius={6} />,
    groups: [
      {
        options: [
          {
            label: pagesLabel,
            sub: pagesSub,
            icon: <IconCamera />,
            onPress: () => run(photographPages),
          },
          {
            label: webLabel,
            sub: webSub,
            icon: <IconSearch />,
            chevron: false,
            // The same function as in the shortcut above, so both routes queue the job alike.
            onPress: () => run(analyzeOnline),
          },
        ],
      },
    ],
  });
}
