import { type ProposalScan } from '@/api/wire/contributions';

import { normWork } from '@/lib/same-work';

import { type Endings } from '../../core/later';
import { type Service } from '../../core/service';
import { getBook, isInvented, updateBook } from '../catalogue';
import { isbnOn, noteLanguage } from '../facts';
import { bookBehind } from '../find-book';
import { settleContribution } from '../ledger';
import { ownCopy } from '../same-book/merge-books';
import { type PhotoJob, photoJobs } from '../photos/photo-jobs';
import { entryOf, type Print, printOf } from '../photos/printed';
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

type Page = Partial<Record<Field, string | null>>;

function pageOf({ title, author, publisher, pages, price, pubdate, translator }: Print): Page {
  return {
    title,
    author,
    publisher,
    pages: pages ? String(pages) : null,
    price,
    pubdate,
    translator,
  };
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

const isAnothers = (service: Service, { family_id, book_id }: FamilyReport, { isbn }: Print) => {
  const its = isbnOn(service, family_id, getBook(service.db, book_id!)!);
  return Boolean(isbn && its && isbn !== its);
};

/** Printed in capitals, or with other signs, a name is the same one. */
const isAlike = (one: string, other: string) => normWork(one) === normWork(other);

/** What stands on the page holds; with `goesOver`, also where somebody has typed something else. */
function checkItems(service: Service, id: string, page: Page | null, goesOver: boolean): void {
  const report = getReport(service, id)!;
  const correction = dataOf<Correction>(report);
  const items = correction.items.map((item) => {
    const field = CORRECTED.find((name) => name === item.field);
    const value = field && page?.[field];
    const holds = goesOver || item.reads || item.value === value;
    if (item.status !== 'open' || !value || !holds) return { ...item, ai_verdict: {} };
    correct(service, report, field, value);
    settleContribution(service, 'proposal', item.id, 'effective');
    const isOther = item.value && !isAlike(item.value, value);
    const ai_verdict = isOther ? { corrected_from: item.value } : {};
    return { ...item, value, status: 'adopted', ai_verdict };
  });
  keepReport(service, id, { ...correction, items });
}

/** The photographed page decides; where it can't, somebody will. */
const endChecking = (service: Service, id: string): void =>
  checkItems(service, id, printed(service, getReport(service, id)!.book_id!), false);

/** Takes over all that a whole page says otherwise; without one, `outcome` tells why. */
function endScan(service: Service, id: string, page: Page | null, outcome: string): void {
  const report = getReport(service, id)!;
  const book = getBook(service.db, report.book_id!)!;
  // Blurred, or of something else: that is no page which says the same.
  if (!page || !Object.values(page).some(Boolean)) {
    return void keepReport(service, id, { status: 'done', outcome });
  }
  const items = CORRECTED.flatMap((field) => {
    const value = page[field];
    if (!value || isAlike(String(book[field] ?? ''), value)) return [];
    correct(service, report, field, value);
    return { status: 'adopted', field, value };
  });
  const changed = items.length > 0 ? 'changed' : 'no_diff';
  keepReport(service, id, { status: 'done', outcome: changed, items });
}

/** A page that nobody has to read, or nobody can. */
function endScanUnread(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const { outcome } = dataOf<ProposalScan>(report);
  endScan(service, id, outcome ? null : printed(service, report.book_id!), outcome ?? 'unread');
}

const LONGEST_MS = 4 * 60_000;

type Asked = { reportId: string; isScan: boolean };

/** Photographed copyright pages of real books. */
export const copyrightPages = photoJobs('copyright-page', {
  ms: 0,
  longest: LONGEST_MS,
  read: async (service, { familyId }: PhotoJob<Asked>, photos) => ({
    print: await readPrint(service, familyId, photos, 'pages'),
  }),
  end: (service, { about, seen }) => {
    const { print = null, unread } = seen;
    const { reportId: id, isScan } = about;
    // The same photo, sent again, is looked at again.
    if (unread) service.db.run('UPDATE user_reports SET sha = id WHERE id = ?', id);
    const isOther = print !== null && isAnothers(service, getReport(service, id)!, print);
    const page = print && !isOther ? pageOf(print) : null;
    if (isScan) {
      const why = isOther ? 'other_book' : 'unreadable';
      endScan(service, id, page, unread ? 'busy' : why);
    } else {
      checkItems(service, id, page, true);
      // Of what doesn't stand in a real book, somebody's word holds.
      settle(service, id, 'open');
    }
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
