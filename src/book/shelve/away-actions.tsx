/*
 * Takes a book off the shelf and handles the loan of a borrowed one. The two asking functions only
 * build questions; the chosen option hands an action to `page.run` or opens a sheet or another
 * screen. The actions share one order: write to the store, show a receipt, then start a sync
 * without waiting for it. If the write is rejected, neither the receipt nor the sync follows.
 */
import { router } from 'expo-router';

import { unwatchIdentify } from '@/jobs/identify-watch';
import { type AwayReason, markAway } from '@/store/away';
import { getLocation, setBookLocation } from '@/store/book-places';
import { getDb } from '@/store/db';
import { makeOwn } from '@/store/lenders';
import { removeFromShelf } from '@/store/move-records';
import { setSetLocation } from '@/store/set-places';
import { bookIdNow, sync } from '@/sync';
import { leavePage } from '@/ui/leave-page';
import { isSure } from '@/ui/questions';

import { type BookPage, type LivePage } from '../page/book-page';
import { bookReceipt } from '../page/receipt';
import { mustFit } from '../place/place-actions';

/**
 * A book counts as borrowed when its location is of the kind `lender`. Any other place, or none,
 * gives null.
 */
const lenderOf = ({ location }: BookPage) => (location?.kind === 'lender' ? location : null);

/**
 * Marks the book as away but doesn't remove its record, unlike `removeForGood`. `returnBook`
 * passes undefined for a book without a lender, which the default turns into null.
 */
export async function takeAway(
  page: BookPage,
  reason: AwayReason,
  lenderId: string | null = null,
): Promise<void> {
  const { id, t } = page;
  await markAway(id, reason, lenderId);
  // The lender is looked up only for the wording of the receipt. The book is already marked by
  // now, so a failed lookup must not look like a failed action; it counts as no lender.
  const lender = lenderId && (await getLocation(lenderId).catch(() => null));
  // `reason` picks one of these texts. Only `returned` uses the lender, and a lender without a
  // name gets the same text as no lender at all.
  const how = {
    returned: lender && lender.name ? t.bookHome.awayLender(lender.name) : t.awayReasonReturned,
    given: t.awayReasonGiven,
    lost: t.awayReasonLost,
  };
  bookReceipt(page, t.awayDoneToast, { extra: how[reason] });
  void sync();
}

/** Notes that the book was returned; if it was borrowed, also to whom. */
export const returnBook = (page: BookPage): Promise<void> =>
  takeAway(page, 'returned', lenderOf(page)?.id);

/**
 * Removes the book from the shelf instead of marking it as away. Each use of the store comes after
 * the question, so a refusal leaves everything as it was.
 */
async function removeForGood(page: LivePage): Promise<void> {
  const { book, readStats, logs, t } = page;
  const isSet = book.kind === 'set';
  // A single book with a reading count of 0 and no logs goes without a question. One log entry is
  // enough to ask, and a set is asked about even when unread.
  if (isSet || readStats.count > 0 || logs.length > 0) {
    const question = {
      title: t.removeAsk,
      text: isSet ? t.removeSetAskBody : t.removeAskBody,
      label: t.removeConfirm,
      kind: 'destructive',
    } as const;
    if (!(await isSure(question))) return;
  }
  // A sync may have given the book another id while the question was open.
  const id = bookIdNow(page.id);
  // This step must succeed before the rest runs. Ending the identify watch is only tidying up, so
  // its failure is ignored and not waited for.
  await removeFromShelf(id);
  unwatchIdentify(id).catch(() => undefined);
  bookReceipt(page, t.removedFromShelfToast, { tone: 'info' });
  void sync();
  // The user may have left during the waits above. `leavePage` isn't told which page to leave, so
  // calling it then could close a different one.
  if (page.isOpen()) leavePage();
}

/** Asks why the book leaves the shelf. */
export function askOffShelf(page: BookPage): void {
  const { access, readStats, logs, t } = page;
  // The same test as in `removeForGood`: a counted reading or a log entry is enough.
  const wasRead = readStats.count > 0 || logs.length > 0;
  page.ask({
    title: t.awayAskTitle,
    groups: [
      {
        footnote: t.awayAskBody,
        options: [
          {
            label: t.awayReasonReturned,
            hint: t.awayReasonReturnedHint,
            chevron: false,
            // `returnBook` finds the lender itself, so this option works for owned and borrowed
            // books alike.
            onPress: () => page.run(returnBook),
          },
          {
            label: t.awayReasonGiven,
            hint: t.awayReasonGivenHint,
            chevron: false,
            // `run` passes the page first and then the further arguments, so `'given'` arrives as
            // the reason and the lender stays null.
            onPress: () => page.run(takeAway, 'given'),
          },
          {
            label: t.awayReasonLost,
            hint: t.awayReasonLostHint,
            chevron: false,
            onPress: () => page.run(takeAway, 'lost'),
          },
        ],
      },
      // This deletes the readings, too, so a child can't choose it once the book has been read.
      ...(access.isChild && wasRead
        ? []
        : [
            {
              options: [
                {
                  label: t.awayReasonWrong,
                  sub: t.awayReasonWrongSub,
                  tone: 'danger' as const,
                  chevron: false,
                  onPress: () => page.run(removeForGood),
                },
              ],
            },
          ]),
      {
        options: [
          {
            label: t.awayBatch.detailEntry,
            sub: t.awayBatch.detailEntrySub,
            // Passes no book id: the batch screen opens independently of the book on this page.
            onPress: () => router.push('/scan-away'),
          },
        ],
      },
    ],
  });
}

async function keepAsOwn(page: BookPage): Promise<void> {
  const lender = lenderOf(page);
  if (lender) await makeOwn(page.id, lender.id);
  bookReceipt(page, page.t.borrowOwnToast);
  void sync();
}

/**
 * Moves a borrowed book to another lender. A set on the shelf takes its volumes along; a single
 * book, or a set that isn't on the shelf, changes only its own location.
 */
export async function changeLender(
  page: BookPage,
  lender: { id: string; name: string },
): Promise<void> {
  const { id, book, onShelf, t } = page;
  const former = lenderOf(page);
  // Comes before any write. Its result isn't used, so it can stop the change only by throwing, and
  // then the former lender is still in place.
  await mustFit(id, lender.id);
  // The new lender of a set also lends its volumes, even those that stood elsewhere at home. But a
  // volume that had another lender than the set keeps that lender.
  if (book.kind === 'set' && onShelf) {
    // Both steps share `tx`, so they succeed or fail together; otherwise a failure between them
    // could leave the set with no lender. The former lender is cleared first, because `makeOwn`
    // would otherwise run on a set that has already moved.
    const db = await getDb();
    await db.withTransaction(async (tx) => {
      if (former) await makeOwn(id, former.id, tx);
      await setSetLocation(id, lender.id, true, tx);
    });
  } else await setBookLocation(id, lender.id);
  bookReceipt(page, t.lenderChangedToast(lender.name));
  void sync();
}

/**
 * Offers the ways in which a loan can change. The fallback text uses `||`, so it replaces an empty
 * lender name as well as a missing one.
 */
export function askAboutLoan(page: BookPage): void {
  const { t, sheets, borrowedWithSet } = page;
  page.ask({
    title: t.borrowSheetTitle,
    intro: t.borrowSheetSub(lenderOf(page)?.name || t.locationUnnamed),
    options: [
      {
        label: t.borrowChangeLender,
        sub: t.borrowChangeLenderSub,
        // Nothing is written yet: this shows `LenderPicker`, which runs `changeLender` once a
        // lender is picked.
        onPress: () => sheets.open('lender'),
      },
      // A volume that was borrowed with its set becomes the family's own only together with it.
      ...(borrowedWithSet
        ? []
        : [{ label: t.borrowOwnNow, sub: t.borrowOwnNowSub, onPress: () => page.run(keepAsOwn) }]),
      {
        label: t.returnNow,
        sub: t.borrowMarkReturnedSub,
        onPress: () => page.run(returnBook),
      },
    ],
  });
}
