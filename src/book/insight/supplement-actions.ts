/*
 * Asks the service for content notes on a book, then either watches the queued job or tells the
 * user why none was queued.
 */
import { supplementInsight } from '@/api/books';
import { isQuotaRefusal } from '@/api/errors';
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { sync } from '@/sync';

import { type BookPage } from '../page/book-page';
import { watchSupplement } from '../page/supplement-watch';

/** Has the service look for what parents may want to know of the content. */
export async function startSupplement({ id, book, supplementing, t }: BookPage): Promise<void> {
  if (supplementing) return;
  const { quota, alreadyToast, runningToast } = t.contentNotes;
  const answer = await scopeGuard()(
    supplementInsight(id).catch((error) => {
      // Only a quota refusal gets the translated text as its message; other errors are rethrown
      // unchanged.
      throw isQuotaRefusal(error) ? new Error(quota) : error;
    }),
  );
  if (answer.queued) return watchSupplement(id, book.title);
  // With a reason other than these two, or none, the function ends without a toast or a sync.
  const said = { already: alreadyToast, running: runningToast }[answer.reason ?? ''];
  if (!said) return;
  notify(said);
  void sync();
}
