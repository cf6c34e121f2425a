import { type ProposalScan } from '@/api/wire/contributions';

import { type Endings } from '../../core/later';
import { type Service } from '../../core/service';
import { getBook, updateBook } from '../catalogue';
import { noteLanguage } from '../facts';
import { settleContribution } from '../ledger';
import { entryOf } from '../photos/printed';
import { type Correction, dataOf, type FamilyReport, getReport, keepReport } from './report-rows';
import { isTheirs } from '../who-has';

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

/** What is printed in the book, as far as it is known here. */
function printed(service: Service, bookId: string): Partial<Record<Field, string>> | null {
  const book = getBook(service.db, bookId);
  const entry = book && entryOf(book, null);
  if (!entry) return null;
  const { title, author, publisher, pages, price, published: pubdate, translator } = entry;
  return { title, author, publisher, pages: String(pages), price, pubdate, translator };
}

/** Without the book at hand, words are believed, and pages as long as they can be counted. */
function fits(service: Service, report: FamilyReport, field: Field, value: string): boolean {
  if (field === 'pages') return /^\d{1,5}$/.test(value);
  if (field !== 'title' && field !== 'author') return true;
  // Nobody renames what stands on somebody else's shelf.
  return isTheirs(service, report.family_id, getBook(service.db, report.book_id!)!);
}

const correct = (service: Service, bookId: string, field: Field, value: string) =>
  updateBook(service.db, bookId, {
    [field]: field === 'pages' ? Number(value) : value,
    // Whatever kept its name from being found.
    ...(field === 'title' && { ai_error: null }),
  });

/** Takes over what somebody says of a book; false where that can't be. */
export function believe(
  service: Service,
  report: FamilyReport,
  name: string,
  value: string,
): boolean {
  const { family_id, book_id } = report;
  if (name === 'language_of_text') return noteLanguage(service, family_id, book_id!, value);
  const field = CORRECTED.find((one) => one === name);
  if (!field) return false;
  const page = printed(service, book_id!);
  // The invented books don't tell their imprint.
  const isRight =
    page && field !== 'producer' ? value === page[field] : fits(service, report, field, value);
  if (isRight) correct(service, book_id!, field, value);
  return isRight;
}

/** The photographed page decides; where it can't, somebody will. */
function endChecking(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const correction = dataOf<Correction>(report);
  const page = printed(service, report.book_id!);
  const items = correction.items.map((item) => {
    const field = CORRECTED.find((name) => name === item.field);
    const value = field && page?.[field];
    if (!field || !value || (!item.reads && item.value !== value)) {
      return { ...item, ai_verdict: {} };
    }
    correct(service, report.book_id!, field, value);
    settleContribution(service, 'proposal', item.id, 'effective');
    return { ...item, value, status: 'adopted', ai_verdict: {} };
  });
  keepReport(service, id, { ...correction, items });
}

/** Without a photo, what was sent is compared with the book itself. Nothing stays open. */
function endReview(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const correction = dataOf<Correction>(report);
  const items = correction.items.map((item) => {
    if (item.status !== 'open') return item;
    const isRight = !!item.value && believe(service, report, item.field, item.value);
    const outcome = isRight ? 'effective' : 'rejected';
    settleContribution(service, 'proposal', item.id, outcome, isRight ? null : 'rejected');
    return { ...item, status: isRight ? 'adopted' : 'rejected' };
  });
  keepReport(service, id, { ...correction, items });
}

function endScan(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const scan = dataOf<ProposalScan>(report);
  const book = getBook(service.db, report.book_id!)!;
  const page = printed(service, book.id);
  if (scan.outcome) return void keepReport(service, id, { ...scan, status: 'done' });
  // Nobody else would look at the photo either.
  if (!page) return void keepReport(service, id, { status: 'done', outcome: 'unread' });
  const items = CORRECTED.flatMap((field) => {
    const value = page[field];
    if (!value || String(book[field] ?? '') === value) return [];
    correct(service, book.id, field, value);
    return { status: 'adopted', field, value };
  });
  keepReport(service, id, {
    status: 'done',
    outcome: items.length > 0 ? 'changed' : 'no_diff',
    items,
  });
}

export const CORRECTION_ENDINGS: Endings = {
  correction: endChecking,
  'correction-review': endReview,
  'proposal-scan': endScan,
};
