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
import { bookBehind, booksByIsbn } from '../find-book';
import { settleContribution } from '../ledger';
import { replaceAnyEdition } from '../same-book/any-edition';
import { mergeBook, ownCopy } from '../same-book/merge-books';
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

/** What is printed in the book, as far as it is known here. */
function printed(service: Service, bookId: string): Page | null {
  const book = getBook(service.db, bookId);
  const entry = book && entryOf(book, null);
  return entry ? pageOf(printOf(entry)) : null;
}

/** Words are believed, and pages as long as they can be counted. */
const isPlausible = (field: Field, value: string) => field !== 'pages' || /^\d{1,5}$/.test(value);

/** What a family says of a real book holds for its own copy. */
function correct(
  service: Service,
  { family_id: familyId, book_id: bookId }: FamilyReport,
  field: Field,
  value: string,
): void {
  const change = {
    [field]: field === 'pages' ? Number(value) : value,
    // Whatever kept its name from being found.
    ...(field === 'title' && { ai_error: null }),
  };
  // It may have become another one by what was said right before.
  const book = getBook(service.db, bookBehind(service, familyId, bookId!))!;
  if (isInvented(book)) updateBook(service.db, book.id, change);
  else ownCopy(service, familyId, book, change);
}

/** Takes over what somebody says of a book; false where that can't be. Of an invented one it has to be right. */
export function believe(
  service: Service,
  report: FamilyReport,
  name: string,
  value: string,
): boolean {
  // It may have become another one by what was said right before.
  const bookId = bookBehind(service, report.family_id, report.book_id!);
  if (name === 'language_of_text') return noteLanguage(service, report.family_id, bookId, value);
  const field = CORRECTED.find((one) => one === name);
  if (!field || !isPlausible(field, value)) return false;
  // The invented books don't tell their imprint.
  const isKnown = field !== 'producer' && isInvented(getBook(service.db, bookId)!);
  if (isKnown && value !== printed(service, bookId)?.[field]) return false;
  correct(service, report, field, value);
  return true;
}

/** Takes over all that can be, and says what became of each; what can't waits for `otherwise`. */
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

/** Nobody has to look at what is said of a real book. */
export function believeAtOnce(service: Service, { id, book_id }: Report): void {
  if (!isInvented(getBook(service.db, book_id!)!)) settle(service, id, 'open');
}

/** Why photos don't tell what was asked. Nobody here can read them, or not now, or not today. */
export type Unread = 'unread' | 'busy' | 'used_up' | 'other_book' | 'unreadable';

/** A number that came with a mere title may be another edition's. */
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
  // It was scanned, and then typed once more.
  else if (isNameless(other)) mergeBook(service, familyId, other.id, book.id);
  else replaceAnyEdition(service, familyId, other.id);
  const now = getBook(service.db, bookBehind(service, familyId, book.id))!;
  return now.isbn === isbn ? isbn : null;
}

/** Printed in capitals, or with other signs, a name is the same one. */
const isAlike = (one: string, other: string) => normWork(one) === normWork(other);

/** False where the family knows better. */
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

/** What stands on the page holds; where `why` tells of a real one, also over what somebody has typed. */
function checkItems(service: Service, id: string, page: Page | null, why: Unread | null): void {
  const report = getReport(service, id)!;
  const correction = dataOf<Correction>(report);
  const items = correction.items.map((item) => {
    const field = READ.find((name) => name === item.field);
    const value = field && page?.[field];
    // Of a story in two languages, a page may show one.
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

/** The photographed page decides; where it can't, somebody will. */
const endChecking = (service: Service, id: string): void =>
  checkItems(service, id, printed(service, getReport(service, id)!.book_id!), null);

/** Takes over all that a whole page says otherwise; without one, `outcome` tells why. */
function endScan(
  service: Service,
  id: string,
  page: Page | null,
  outcome: string,
  filled_isbn: string | null = null,
): void {
  const report = getReport(service, id)!;
  const book = getBook(service.db, report.book_id!)!;
  // Blurred, or of something else: that is no page which says the same.
  if (!page || !Object.values(page).some(Boolean)) {
    return void keepReport(service, id, { status: 'done', outcome });
  }
  const known = { ...book, language_of_text: insightIn(book)?.language_of_text };
  const items = READ.flatMap((field) => {
    const value = page[field];
    if (!value || isAlike(String(known[field] ?? ''), value)) return [];
    return takeRead(service, report, field, value) ? { status: 'adopted', field, value } : [];
  });
  const changed = items.length > 0 ? 'changed' : 'no_diff';
  keepReport(service, id, { status: 'done', outcome: changed, items, filled_isbn });
}

/** A page that nobody has to read, or nobody can. */
function endScanUnread(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const { outcome } = dataOf<ProposalScan>(report);
  endScan(service, id, outcome ? null : printed(service, report.book_id!), outcome ?? 'unread');
}

/** What was photographed of a real book has been read, as far as it can be: nobody else will look at it. */
function endReading(service: Service, id: string, print: Print | null, why: Unread): void {
  const report = getReport(service, id)!;
  const isScan = report.kind === 'scan';
  const { title } = getBook(service.db, report.book_id!)!;
  // Only a scan takes over what the page calls the book: else its number may be another one's.
  const isIts = isScan || !print?.title || titlesFit(print.title, title);
  const isbn = print && isIts ? takeNumber(service, report, print.isbn) : null;
  const page = print && pageOf(print);
  if (isScan) return endScan(service, id, page, why, isbn);
  checkItems(service, id, page, why);
  // Of what doesn't stand in a real book, somebody's word holds.
  settle(service, id, 'rejected');
}

/** The same photos, sent anew, are looked at again, also from phones that don't name what they send. */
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
  // Nothing stays open.
  'correction-review': (service, id) => settle(service, id, 'rejected'),
  'proposal-scan': endScanUnread,
  ...copyrightPages.endings,
};
