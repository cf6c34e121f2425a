import { type ProposalScan } from '@/api/wire/contributions';

import { normWork } from '@/lib/same-work';

import { type Endings } from '../../core/later';
import { type Service } from '../../core/service';
import {
  type Book,
  getBook,
  insightIn,
  isAnyEdition,
  isInvented,
  isNameless,
  updateBook,
} from '../catalogue';
import { isbnOn, noteLanguage, noteReadLanguage } from '../facts';
import { bookBehind, booksByIsbn, idsOf } from '../find-book';
import { settleContribution } from '../ledger';
import { replaceAnyEdition } from '../same-book/any-edition';
import { mergeBook, ownCopy } from '../same-book/merge-books';
import { realBook } from '../outside/outside-books';
import { type PhotoJob, photoJobs } from '../photos/photo-jobs';
import { entryOf, type Print, printOf, titlesFit } from '../photos/printed';
import { readPrint } from '../photos/read-print';
import {
  type Correction,
  dataOf,
  type FamilyReport,
  getReport,
  keepReport,
  type Report,
} from './report-rows';

/** Columns that a correction may change. */
const CORRECTED = [
  'title',
  'author',
  'publisher',
  'pages',
  'price',
  'pubdate',
  'producer',
  'translator',
] as const;
type Field = (typeof CORRECTED)[number];

const READ = [...CORRECTED, 'language_of_text'] as const;
type ReadField = (typeof READ)[number];

type Page = Partial<Record<ReadField, string | null>>;

function pageOf({ volumes: _, pages, language, ...printed }: Print): Page {
  return { ...printed, pages: pages ? String(pages) : null, language_of_text: language };
}

/** What is printed in an invented book; null for a real one. */
function printed(service: Service, bookId: string): Page | null {
  const book = getBook(service.db, bookId);
  const entry = book && entryOf(book, null);
  return entry ? pageOf(printOf(entry)) : null;
}

/** Any text is believed, but pages have to be a number. */
const isPlausible = (field: Field, value: string) => field !== 'pages' || /^\d{1,5}$/.test(value);

/**
 * Whether the book had no name when the family sent this report, and the family has named the book
 * since. A name from Open Library doesn't count: the title that is printed in the book replaces it.
 */
function isNamedSince(service: Service, report: FamilyReport, bookId: string): boolean {
  if (!dataOf<{ nameless?: boolean }>(report).nameless) return false;
  const book = getBook(service.db, bookId)!;
  return !isNameless(book) && book.title !== realBook(service, book.isbn)?.title;
}

/**
 * Whether the family has changed this field of the book since it sent the report. A photo may take
 * minutes to be read, and the family goes on meanwhile: its last word has to hold.
 */
function isOverruled(service: Service, report: FamilyReport, field: string): boolean {
  const { id, family_id: familyId, book_id } = report;
  const bookId = bookBehind(service, familyId, book_id!);
  if (field === 'title' && isNamedSince(service, report, bookId)) return true;
  const ids = idsOf(service, familyId, bookId);
  const later = `SELECT 1 FROM user_reports WHERE family_id = ?1
    AND rowid > (SELECT rowid FROM user_reports WHERE id = ?2)
    AND book_id IN (SELECT value FROM json_each(?3))
    AND (data ->> 'status' = 'resolved' AND data ->> ('proposed_' || ?4) IS NOT NULL
      OR EXISTS (SELECT 1 FROM json_each(data, '$.items')
        WHERE value ->> 'field' = ?4 AND value ->> 'status' = 'adopted'))`;
  return Boolean(service.db.get(later, familyId, id, JSON.stringify(ids), field));
}

/** What a family says of a real book holds for its own copy. */
function correct(service: Service, report: FamilyReport, field: Field, value: string): void {
  if (isOverruled(service, report, field)) return;
  const { family_id: familyId, book_id: bookId } = report;
  const change = {
    [field]: field === 'pages' ? Number(value) : value,
    // Once the book has a title, the error that none was found is out of date.
    ...(field === 'title' && { ai_error: null }),
  };
  // An earlier part of the same report may have given the family its own copy, with another id.
  const book = getBook(service.db, bookBehind(service, familyId, bookId!))!;
  if (isInvented(book)) updateBook(service.db, book.id, change);
  else ownCopy(service, familyId, book, change);
}

/**
 * Takes over what somebody says about a book; false when that can't be. About an invented book, it
 * has to match what is printed there.
 */
export function believe(
  service: Service,
  report: FamilyReport,
  name: string,
  value: string,
): boolean {
  // An earlier part of the same report may have given the family its own copy, with another id.
  const bookId = bookBehind(service, report.family_id, report.book_id!);
  if (name === 'language_of_text') {
    if (isOverruled(service, report, name)) return true;
    return noteLanguage(service, report.family_id, bookId, value);
  }
  const field = CORRECTED.find((one) => one === name);
  if (!field || !isPlausible(field, value)) return false;
  // The imprint of an invented book isn't known, so nothing can be compared.
  const isKnown = field !== 'producer' && isInvented(getBook(service.db, bookId)!);
  if (isKnown && value !== printed(service, bookId)?.[field]) return false;
  correct(service, report, field, value);
  return true;
}

/**
 * Takes over the items of a correction as far as possible, and notes what became of each. An item that
 * can't be taken over stays open or is rejected, as `otherwise` says.
 */
function settle(service: Service, id: string, otherwise: 'open' | 'rejected'): void {
  const report = getReport(service, id)!;
  const correction = dataOf<Correction>(report);
  const items = correction.items.map((item) => {
    if (item.status !== 'open') return item;
    const isRight = !!item.value && believe(service, report, item.field, item.value);
    if (!isRight && otherwise === 'open') return item;
    const outcome = isRight ? 'effective' : 'rejected';
    settleContribution(service, 'proposal', item.id, outcome, isRight ? null : 'rejected');
    return { ...item, status: isRight ? 'adopted' : otherwise };
  });
  keepReport(service, id, { ...correction, items });
}

/** Takes over a correction of a real book at once: nobody has to check it. */
export function believeAtOnce(service: Service, { id, book_id }: Report): void {
  if (!isInvented(getBook(service.db, book_id!)!)) settle(service, id, 'open');
}

/**
 * Why photos didn't tell what was asked: the service can't read them at all ("unread"), not now
 * ("busy") or not any more today ("used_up"), they show another book, or nothing can be made out.
 */
export type Unread = 'unread' | 'busy' | 'used_up' | 'other_book' | 'unreadable';

/**
 * The ISBN of the book. If the book was only found by its title, the ISBN may be another
 * edition's, and isn't used.
 */
const numberOf = (service: Service, familyId: string, book: Book) =>
  isAnyEdition(book) ? null : isbnOn(service, familyId, book);

const isAnothers = (service: Service, { family_id, book_id }: FamilyReport, { isbn }: Print) => {
  const its = numberOf(service, family_id, getBook(service.db, book_id!)!);
  return Boolean(isbn && its && isbn !== its);
};

/** A book that was typed gets the number that is printed in it; null where that changes nothing. */
function takeNumber(service: Service, report: FamilyReport, isbn: string | null): string | null {
  const { family_id: familyId, book_id: bookId } = report;
  const book = getBook(service.db, bookId!)!;
  if (!isbn || isbn === book.isbn || numberOf(service, familyId, book)) return null;
  const other = booksByIsbn(service, familyId, isbn).find(({ id }) => id !== book.id);
  if (!other) ownCopy(service, familyId, book, { isbn });
  // Both are the same book: `other` was scanned and got no name, so `book` was typed in.
  else if (isNameless(other)) mergeBook(service, familyId, other.id, book.id);
  else replaceAnyEdition(service, familyId, other.id);
  const now = getBook(service.db, bookBehind(service, familyId, book.id))!;
  return now.isbn === isbn ? isbn : null;
}

/** Whether two names differ in capitals, punctuation and spaces at most. */
const isAlike = (one: string, other: string) => normWork(one) === normWork(other);

/** Takes over what was read on a page. False when it is a language, and the family has picked another. */
function takeRead(
  service: Service,
  report: FamilyReport,
  field: ReadField,
  value: string,
): boolean {
  if (field === 'language_of_text') {
    const bookId = bookBehind(service, report.family_id, report.book_id!);
    return noteReadLanguage(service, report.family_id, bookId, value);
  }
  correct(service, report, field, value);
  return true;
}

/**
 * Decides the items of a correction by what was read on the page. For a real book, which comes with
 * `why`, the page also replaces what somebody has typed.
 */
function checkItems(service: Service, id: string, page: Page | null, why: Unread | null): void {
  const report = getReport(service, id)!;
  const correction = dataOf<Correction>(report);
  const items = correction.items.map((item) => {
    const field = READ.find((name) => name === item.field);
    const value = field && page?.[field];
    // A language that was picked stays: of a story in two languages, a page may show only one.
    const goesOver = why !== null && field !== 'language_of_text';
    const holds = goesOver || item.reads || item.value === value;
    if (item.status !== 'open' || !value || !holds || !takeRead(service, report, field, value)) {
      return { ...item, ai_verdict: why && item.reads ? { unread: why } : {} };
    }
    settleContribution(service, 'proposal', item.id, 'effective');
    const isOther = item.value && !isAlike(item.value, value);
    const ai_verdict = isOther ? { corrected_from: item.value } : {};
    return { ...item, value, status: 'adopted', ai_verdict };
  });
  keepReport(service, id, { ...correction, items });
}

/**
 * Decides a correction by what is printed in an invented book. Items that this doesn't settle stay
 * open until the review.
 */
const endChecking = (service: Service, id: string): void =>
  checkItems(service, id, printed(service, getReport(service, id)!.book_id!), null);

/**
 * Takes over everything in which a photographed page differs from the book. Without a page,
 * `outcome` tells why there is none.
 */
function endScan(
  service: Service,
  id: string,
  page: Page | null,
  outcome: string,
  filled_isbn: string | null = null,
): void {
  const report = getReport(service, id)!;
  const book = getBook(service.db, report.book_id!)!;
  // A photo that is blurred, or shows something else, must not count as a page without differences.
  if (!page || !Object.values(page).some(Boolean)) {
    return void keepReport(service, id, { status: 'done', outcome });
  }
  const known = { ...book, language_of_text: insightIn(book)?.language_of_text };
  const items = READ.flatMap((field) => {
    const value = page[field];
    if (!value || isAlike(String(known[field] ?? ''), value)) return [];
    // Otherwise the family would hear of a change that its own later word has prevented.
    if (isOverruled(service, report, field)) return [];
    return takeRead(service, report, field, value) ? { status: 'adopted', field, value } : [];
  });
  const changed = items.length > 0 ? 'changed' : 'no_diff';
  keepReport(service, id, { status: 'done', outcome: changed, items, filled_isbn });
}

/**
 * Ends the scan of a page that isn't read: the photo was of no use, or the book is an invented one,
 * whose page is known.
 */
function endScanUnread(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const { outcome } = dataOf<ProposalScan>(report);
  endScan(service, id, outcome ? null : printed(service, report.book_id!), outcome ?? 'unread');
}

/**
 * Ends a correction or a scan once the photos of a real book have been read, or couldn't be. All
 * that is still open is decided now.
 */
function endReading(service: Service, id: string, print: Print | null, why: Unread): void {
  const report = getReport(service, id)!;
  const isScan = report.kind === 'scan';
  const { title } = getBook(service.db, report.book_id!)!;
  // A scan takes over the title on the page as well. In a correction, a page with another title may
  // be from another book, so its number isn't taken.
  const isIts = isScan || !print?.title || titlesFit(print.title, title);
  const isbn = print && isIts ? takeNumber(service, report, print.isbn) : null;
  const page = print && pageOf(print);
  if (isScan) return endScan(service, id, page, why, isbn);
  checkItems(service, id, page, why);
  // What the page doesn't tell is taken over as somebody has typed it.
  settle(service, id, 'rejected');
}

/**
 * Ends a report whose photos weren't read. If the phone has sent no `report_id`, the report gets a new
 * `sha`: otherwise the same photos, sent again, would count as the same report, and stay unread.
 */
export function leaveUnread(service: Service, id: string, why: Unread): void {
  service.db.run('UPDATE user_reports SET sha = id WHERE id = ? AND length(sha) = 64', id);
  endReading(service, id, null, why);
}

const LONGEST_MS = 4 * 60_000;

/** Photographed copyright pages of real books. */
export const copyrightPages = photoJobs('copyright-page', {
  ms: 0,
  longest: LONGEST_MS,
  read: async (service, { familyId }: PhotoJob<{ reportId: string }>, photos) => ({
    print: await readPrint(service, familyId, photos, 'pages'),
  }),
  end: (service, { about, seen }) => {
    const { print = null, unread } = seen;
    const { reportId: id } = about;
    const isOther = print !== null && isAnothers(service, getReport(service, id)!, print);
    if (unread) leaveUnread(service, id, 'busy');
    else if (isOther) endReading(service, id, null, 'other_book');
    else endReading(service, id, print, 'unreadable');
    return { status: 'done' };
  },
});

export const CORRECTION_ENDINGS: Endings = {
  correction: endChecking,
  // At the review, each item that is still open is taken over or rejected.
  'correction-review': (service, id) => settle(service, id, 'rejected'),
  'proposal-scan': endScanUnread,
  ...copyrightPages.endings,
};
