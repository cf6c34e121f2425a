/*
 * Ends the waits of corrections that were sent in for a book. Each ending loads its report,
 * compares it with the book's printed entry, writes what holds to the book, and keeps the report
 * with its new statuses. The two endings for corrections also settle one contribution for each
 * item that they decide; a scan settles none.
 */
import { type ProposalScan } from '@/api/wire/contributions';

import { type Endings } from '../core/later';
import { type Service } from '../core/service';
import { getBook, updateBook } from './catalogue';
import { settleContribution } from './ledger';
import { entryOf } from './printed';
import { type Correction, dataOf, getReport, keepReport } from './report-rows';

/** Columns that a correction may change; the rest is looked at by people. */
const CORRECTED = [
  'title',
  'author',
  'publisher',
  'pages',
  'price',
  'pubdate',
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
const fits = (field: Field, value: string) => field !== 'pages' || /^\d{1,5}$/.test(value);

/**
 * Reports carry strings, but the pages of a book are a number, so "32" is stored as 32.
 */
const correct = (service: Service, bookId: string, field: Field, value: string) =>
  updateBook(service.db, bookId, { [field]: field === 'pages' ? Number(value) : value });

/** The photographed page decides; where it can't, somebody will. */
function endChecking(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const correction = dataOf<Correction>(report);
  const page = printed(service, report.book_id!);
  const items = correction.items.map((item) => {
    const field = CORRECTED.find((name) => name === item.field);
    const value = field && page?.[field];
    // Such an item keeps its status. Without `reads`, the sent value must equal the printed one;
    // with it, the printed value wins, so that a sent "30" is adopted as "32" if the entry says
    // so.
    if (!field || !value || (!item.reads && item.value !== value)) {
      return { ...item, ai_verdict: {} };
    }
    correct(service, report.book_id!, field, value);
    settleContribution(service, 'proposal', item.id, 'effective');
    return { ...item, value, status: 'adopted', ai_verdict: {} };
  });
  keepReport(service, id, { ...correction, items });
}

/** Without a photo, people compare what was sent with the book itself. */
function endReview(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const correction = dataOf<Correction>(report);
  const page = printed(service, report.book_id!);
  const items = correction.items.map((item) => {
    const field = CORRECTED.find((name) => name === item.field);
    // What `endChecking` has adopted is no longer open, so it is neither written nor settled a
    // second time.
    if (item.status !== 'open' || !field) return item;
    // Where there is an entry, only an exact match counts, and a field that the entry lacks is
    // rejected. `fits` is asked only if there is no entry at all.
    const isRight = !!item.value && (page ? item.value === page[field] : fits(field, item.value));
    if (isRight) correct(service, report.book_id!, field, item.value!);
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
  // A scan that has its outcome already keeps it, and the book stays untouched.
  if (scan.outcome) return void keepReport(service, id, { ...scan, status: 'done' });
  if (!page) return void keepReport(service, id, { status: 'done', outcome: 'held' });
  const items = CORRECTED.flatMap((field) => {
    const value = page[field];
    // Compared as strings, so that 32 pages and "32" are no difference. A field that isn't printed
    // never empties a column.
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
