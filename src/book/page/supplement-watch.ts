/*
 * Asks the service every few seconds for a book whose evaluation is being completed, until the
 * result is stored, an error is final or the time is up. `watchSupplement` puts the book into
 * `watches`, and the subscription to `watches` starts one timer for all books with the first of
 * them, stops it after the last and refreshes the busy task. `check` does the asking and drops the
 * book when its watch ends.
 */
import { bookPreview } from '@/api/books';
import { isFinal } from '@/api/errors';
import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { byBook } from '@/jobs/by-book';
import { showBusyTask } from '@/jobs/busy-task';
import { type BookInsight, normalizeInsight } from '@/lib/insight';
import { scopeGuard } from '@/lib/scope';
import { saveSharedBook } from '@/store/catalogue';
import { type UiStrings } from '@/strings';

import { isThin } from './is-thin';

const EVERY_MS = 6000;
const LONGEST_MS = 4 * 60_000;

interface Watch {
  title: string;
  at: number;
}

/** The books whose evaluation is being completed. */
const watches = byBook<Watch>();

export const followSupplements = watches.follow;

const task = {
  id: 'supplement-watch',
  say: (watched: readonly Watch[], { contentNotes }: UiStrings) => ({
    title: contentNotes.task(watched.length),
    detail: watched.map(({ title }) => title).join(' · '),
  }),
};

let timer: ReturnType<typeof setInterval> | undefined;
/**
 * Holds the watches with a request under way, so that a tick that comes before the answer sends no
 * second one. The key is the object, not the book id: a book that is watched anew isn't held up by
 * an old request.
 */
const asking = new Set<Watch>();

watches.follow((all) => {
  void showBusyTask(task, () => [...watches.all().values()]);
  if (all.size > 0) {
    timer ??= setInterval(() => watches.all().forEach((_, bookId) => void check(bookId)), EVERY_MS);
  } else {
    clearInterval(timer);
    timer = undefined;
  }
});

/** Follows what the service adds to an evaluation, and tells the user how it ended. */
export function watchSupplement(bookId: string, title: string): void {
  // A second call leaves `at` as it was, so it can't lengthen the wait.
  if (watches.get(bookId)) return;
  watches.put(bookId, { title, at: Date.now() });
  void check(bookId);
}

/** If little is published about a book, its evaluation is complete without notes on its content. */
const isComplete = (insight: BookInsight | null): insight is BookInsight =>
  !!insight?.genres && (isThin(insight) || insight.content_notes !== null);

function outcomeOf({ content_notes: notes }: BookInsight, { contentNotes: t }: UiStrings): string {
  if (!notes) return t.unknownThin;
  return notes.length > 0 ? t.doneDetail(notes.length) : t.doneNone;
}

async function check(bookId: string): Promise<void> {
  const watch = watches.get(bookId);
  if (!watch || asking.has(watch)) return;
  // Compares the objects, since during each wait below the watch may be dropped, or a new one for
  // the same book may take its place.
  const isWatched = () => watches.get(bookId) === watch;
  const guard = scopeGuard();
  asking.add(watch);
  try {
    const { book } = await guard(bookPreview(bookId));
    const insight = normalizeInsight(book.insight);
    if (isWatched() && isComplete(insight)) {
      const savedId = await guard(saveSharedBook(book));
      const t = await guard(userStrings());
      if (!isWatched()) return;
      watches.drop(bookId);
      notify(t.contentNotes.done(watch.title), {
        detail: outcomeOf(insight, t),
        tone: 'success',
        route: `/book/${savedId}`,
        unread: true,
      });
      return;
    }
  } catch (error) {
    // A final error ends the watch without a notice. After another error the book stays for the
    // next tick, unless its time is up.
    if (isFinal(error) && isWatched()) watches.drop(bookId);
  } finally {
    asking.delete(watch);
  }
  // A check that ends exactly 240,000 ms after the start still keeps the watch; one that ends at
  // 240,001 ms gives up.
  if (!isWatched() || Date.now() - watch.at <= LONGEST_MS) return;
  const { contentNotes } = await userStrings();
  if (!isWatched()) return;
  watches.drop(bookId);
  notify(contentNotes.gaveUp(watch.title), {
    route: `/book/${bookId}`,
    detail: null,
    unread: true,
  });
}
