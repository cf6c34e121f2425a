import { matchCover, nameScannedBook } from '@/api/scanning';
import { typedIsbn } from '@/lib/search-tokens';
import { type Book } from '@/store/books';
import { findBookByIsbn } from '@/store/scanned-books';
import { currentStrings } from '@/strings';

import { handleTyped } from '../barcode/handle-barcode';
import { askWhich, typeTitle } from '../barcode/unknown-scan';
import { tellFailure, whileBusy } from '../camera/tell';
import { isValidEan } from '../codes/codes';
import { searchTitle } from '../lookup/search-title';
import { createTyped, fetchBook, watchNamed } from '../shots/confirm';
import { finishTyped } from '../shots/finish-book';
import { settling } from '../shots/settling';
import { removeShot, scanOf, shotById } from '../visit/queue';
import { closeSheet, openSheet } from '../visit/sheets';
import { type Naming, type VisitState } from '../visit/state';
import { inVisit, type Visit } from '../visit/visit';
import { adoptLookup } from './choose-book';
import { correctTitle, keepBook } from './wrong-title';

/**
 * The user types no title after all. The next cover photo isn't meant for the scanned book either,
 * unless the page was opened to identify it.
 */
export async function cancelTitle(visit: Visit): Promise<void> {
  const { notThis, mistyped } = visit.get().sheets.naming ?? {};
  const closed = closeSheet(visit, 'naming');
  visit.put({ placeholder: visit.isRetireOpen ? visit.retire : null });
  if (!notThis || !mistyped) return;
  await closed;
  await keepBook(visit, notThis, mistyped.wasNew);
}

/** Whether a book that this page doesn't know yet is typed in: then its ISBN does as well. */
export const takesIsbn = (visit: Visit, naming: Naming): boolean =>
  !visit.identifies && !(naming.shotId ?? naming.placeholderId ?? naming.isbn ?? naming.notThis);

/**
 * The ISBN that was typed just before, as long as its book has no name. A title that is typed now
 * becomes that book's. The sheet names the ISBN, since the next book may be in hand already.
 */
export function namelessIsbn(state: VisitState, { after }: Naming): string | null {
  const scans = [...state.shots, ...state.sought].filter(({ status }) => status !== 'done');
  const isNameless = state.pending > 0 || scans.some(({ isbn }) => isbn === after);
  return after && isNameless ? after : null;
}

/** A hand-held scanner may also have read the price of a Japanese book, or a shop's sticker. */
const typedCode = (text: string) => typedIsbn(text) ?? (isValidEan(text) ? text : null);

/** The user has typed a title. */
export async function submitTitle(visit: Visit, text: string): Promise<void> {
  const { naming } = visit.get().sheets;
  const title = text.trim();
  if (!naming || !title) return cancelTitle(visit);
  const closed = closeSheet(visit, 'naming');
  const { shotId, notThis, mistyped, place, after, named } = naming;
  const shot = shotById(visit, shotId);
  const code = takesIsbn(visit, naming) ? typedCode(title) : null;
  if (notThis && mistyped) {
    if (title !== mistyped.title) await correctTitle(visit, notThis.bookId, title);
    await closed;
    await keepBook(visit, notThis, mistyped.wasNew);
  } else if (notThis) {
    const request = { title, source: 'manual' };
    const adoption = { notThis, place: shot?.place ?? place };
    await settling(visit, shot, () => adoptLookup(visit, request, adoption));
  } else if (visit.get().mode === 'read') {
    removeShot(visit, shotId);
    const photo = { uri: shot?.uri, jobId: shot?.jobId };
    searchTitle(visit, { title, isbn: shot?.isbn, photo });
  } else if (code) {
    await closed;
    await handleTyped(visit, code);
    const isStocking = visit.focused && !visit.isAsking && visit.get().mode === 'inventory';
    // Without a camera, the next book is typed in as well. A hand-held scanner, which types barcodes,
    // would otherwise press the button for it with each second book.
    if (isStocking && !visit.views.camera()) typeTitle(visit, { after: code });
  } else if (after && named) {
    await closed;
    const name = (of: Partial<Naming>) =>
      void inVisit(visit, nameByHand(visit, title, { ...naming, ...of }, closed));
    const nameNext = () => name({ excluded: [named] });
    // On a page that has closed nobody can be asked. A book too many is better than one that is lost.
    if (visit.closing) nameNext();
    else askWhich(visit, after, () => name({ placeholderId: named }), nameNext);
  } else await nameByHand(visit, title, await withScan(visit, naming), closed);
}

/**
 * Adds the scan that the title is for. When the title was asked for, the book may not have been
 * filed yet, or the service was still looking for its name.
 */
async function withScan(visit: Visit, naming: Naming): Promise<Naming> {
  const { shotId, placeholderId } = naming;
  const isbn = naming.isbn ?? namelessIsbn(visit.get(), naming);
  if (isbn) await visit.chain;
  if (shotId || (!placeholderId && !isbn)) return naming;
  const scan = scanOf(visit, isbn ? { isbn } : { bookId: placeholderId });
  if (scan) return { ...naming, shotId: scan.id, placeholderId: scan.bookId };
  // No scan waits for a name: the book may have got one by now, or the page has closed before the
  // scan could be noted there.
  const book = isbn ? await findBookByIsbn(isbn) : null;
  return book ? { ...naming, placeholderId: book.id } : naming;
}

/** Gives the unidentified book the typed title. Null without such a book, or if that fails. */
async function namePlaceholder(
  visit: Visit,
  placeholderId: string | null,
  title: string,
): Promise<Book | null> {
  if (!placeholderId) return null;
  const { guard } = visit;
  const naming = { title, author: null, publisher: null };
  const named = guard(nameScannedBook(placeholderId, naming)).then(async (answer) => {
    const book = await fetchBook(visit, answer?.book_id ?? visit.idNow(placeholderId));
    if (book) await watchNamed(book.id, title);
    return book;
  });
  return whileBusy(
    visit,
    currentStrings().scan.busySave,
    named.catch(() => null),
  );
}

async function nameByHand(
  visit: Visit,
  title: string,
  { shotId, placeholderId, excluded }: Naming,
  closed: Promise<void>,
): Promise<void> {
  try {
    const named = await namePlaceholder(visit, placeholderId, title);
    if (named) {
      const shot = shotById(visit, shotId);
      // Another title than the typed one has come for the barcode in the meantime. It may be the
      // wrong book's, so the page offers to correct it.
      const isbn = named.title === title ? null : named.isbn;
      await finishTyped(visit, named, { shot, placeholder: placeholderId, closed, isbn });
      return;
    }
    const looking = matchCover(null, { title }).catch(() => null);
    const match = await whileBusy(visit, currentStrings().scan.busyQuery, visit.guard(looking));
    const candidates = (match?.candidates ?? []).filter(
      ({ book_id: id }) => !excluded.includes(id),
    );
    if (candidates.length === 0) {
      await createTyped(visit, title, shotId, closed);
      return;
    }
    await closed;
    const extracted = { title, author: null };
    openSheet(visit, 'matches', { shotId, extracted, candidates, typedTitle: title });
  } catch (error) {
    tellFailure(visit, error);
  }
}
