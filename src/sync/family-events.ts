/*
 * Announces in capsule notices what a sync page brought: finished books, merged sets, shared notes
 * and wishes. Each announcing function returns at once if it has no events, loads the texts once,
 * and then looks up the books one after another. Nothing here remembers what was announced, so a
 * caller that passes an event twice gets two notices.
 */
import { getMyAccess } from '@/api/access';
import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { type Book, getBook } from '@/store/books';
import { listChildren } from '@/store/children';
import { type UiStrings } from '@/strings';

import { type MergedSet, type PageNews, type WishEvent } from './page-news';

/** At most this many events of each kind are announced at once. */
const MOST = 3;

/**
 * A failed lookup counts as a missing book, so one bad event doesn't stop those after it.
 */
const findBook = (bookId: string): Promise<Book | null> => getBook(bookId).catch(() => null);

async function childNames(): Promise<Map<string, string>> {
  return new Map((await listChildren()).map(({ id, name }) => [id, name]));
}

export async function announceChildFinishes(finishes: PageNews['finishes']): Promise<void> {
  if (finishes.length === 0) return;
  const names = await childNames();
  const { capsule: texts } = await userStrings();
  // The cut comes before the checks below, so a skipped event isn't replaced by a later one.
  for (const { book_id: bookId, child_id: childId } of finishes.slice(0, MOST)) {
    const book = await findBook(bookId);
    const name = names.get(childId);
    if (!book || name === undefined) continue;
    notify(texts.childFinished(name, book.title), {
      detail: texts.childFinishedDetail,
      tone: 'success',
      route: `/book/${bookId}?poster=${childId}`,
    });
  }
}

export async function announceMergedSets(sets: MergedSet[]): Promise<void> {
  if (sets.length === 0) return;
  const { capsule: texts } = await userStrings();
  for (const { title, into } of sets.slice(0, MOST)) {
    const set = await findBook(into);
    // The merged set is named if it is on this phone; otherwise a text without its title does.
    notify(set ? texts.setMerged(title, set.title) : texts.setMergedPlain(title), {
      // The detail says that this helps other families. That is only so with a set that the service
      // has made up: what a family says of a real set stays in the family.
      detail: set?.meta_source === 'catalog' ? texts.setMergedDetail : null,
      tone: 'success',
      route: `/book/${into}`,
    });
  }
}

/** One notice for each book that a child wrote about. */
export async function announceChildNotes(notes: PageNews['notes']): Promise<void> {
  if (notes.length === 0) return;
  const names = await childNames();
  const { capsule: texts } = await userStrings();
  // A later note with the same key replaces the earlier one but keeps its place. Three notes by
  // one child on one book and one on another make two entries, so repeats don't use up the limit.
  const distinct = new Map(notes.map((note) => [`${note.child_id} ${note.book_id}`, note]));
  for (const { book_id: bookId, child_id: childId } of [...distinct.values()].slice(0, MOST)) {
    const book = await findBook(bookId);
    const name = names.get(childId);
    if (!book || name === undefined) continue;
    notify(texts.childSharedNote(name, book.title), { route: `/book/${bookId}` });
  }
}

/**
 * A written note wins over the reason. Without one, the reason's code is looked up in the texts;
 * `other` and unknown codes give no detail.
 */
function wishDeclinedDetail({ note, reason }: WishEvent, { wishReview }: UiStrings): string | null {
  if (note || !reason || reason === 'other') return note || null;
  return (wishReview.reasons as Record<string, string | undefined>)[reason] ?? null;
}

export async function announceWishEvents(events: WishEvent[]): Promise<void> {
  if (events.length === 0) return;
  const names = await childNames();
  // If the rights can't be read, the user counts as a manager: a request shown needlessly is
  // better than one that nobody sees.
  const isManager = await getMyAccess().then(
    (access) => access.isManager,
    () => true,
  );
  const strings = await userStrings();
  const texts = strings.capsule;
  for (const event of events.slice(0, MOST)) {
    if (event.kind === 'request' && !isManager) continue;
    const book = await findBook(event.book_id);
    if (!book) continue;
    // Unlike finishes and notes, a wish is announced even if its child is unknown, under a general
    // name.
    const child = names.get(event.child_id ?? '') ?? texts.famSomeone;
    // The texts for all four kinds are built, and `kind` then picks one pair.
    const { title, detail } = {
      request: {
        title: texts.wishRequested(child, book.title),
        detail: texts.wishRequestedDetail,
      },
      nudge: { title: texts.wishNudged(child, book.title), detail: texts.wishNudgedDetail },
      approved: { title: texts.wishApproved(book.title), detail: null },
      declined: {
        title: texts.wishDeclined(book.title),
        detail: wishDeclinedDetail(event, strings),
      },
    }[event.kind];
    const tone = event.kind === 'approved' ? 'success' : 'info';
    notify(title, { detail, tone, route: `/book/${event.book_id}` });
  }
}
