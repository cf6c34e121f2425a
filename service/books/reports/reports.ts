/*
 * Takes in feedback, remarks about books and complaints, and shows their senders what became of
 * them. A route gathers what was sent, and `takeReport` keeps it or finds the one kept before;
 * only a new one has further effects. Feedback and complaints then wait for a review, and so does
 * a remark about a book unless it holds at once. The state lives in the stored JSON, which
 * `/me/reports` reads back together with the corrections.
 */
import { type MyReports, type ReportItem } from '@/api/wire/contributions';

import { type Callers, type Member } from '../../core/callers';
import { startLater } from '../../core/later';
import { readImages } from '../../core/photos';
import { Refusal } from '../../core/refusal';
import { EVERYBODY, getRow, valuesOf } from '../../core/rows';
import { type Service } from '../../core/service';
import { getBook } from '../catalogue';
import { contribute } from '../ledger';
import {
  type BookReport,
  type Correction,
  dataOf,
  getReport,
  nameIn,
  type Report,
  takeReport,
} from './report-rows';
import { type Complaint, type Feedback, holdsAtOnce, REVIEW_MS } from './review';
import { theBook } from '../shelf';

export function reportItem(service: Service, id: string): ReportItem | null {
  const report = getReport(service, id);
  // The defaults come first, so stored data replaces them: a report without a reason reads as
  // `other`. The id comes last and can't be replaced.
  return report
    ? { status: 'open', reason: 'other', ...dataOf<Partial<ReportItem>>(report), id }
    : null;
}

/** Somebody says that something about a book is wrong. True where it is mended at once. */
export function reportBook(
  service: Service,
  who: Member,
  bookId: string,
  sent: BookReport,
  name?: string,
): boolean {
  // The status is left out of `sent`, by which reports without a name are told apart, and is only
  // stored with the data.
  const kept = { name, bookId, data: { ...sent, status: 'open' } };
  const { report, isNew } = takeReport(service, who, 'report', sent, kept);
  // A repeat gets the present state, so it may be true where the first answer was false. It adds
  // no contribution and no review.
  if (!isNew) return dataOf<ReportItem>(report).status === 'resolved';
  contribute(service, who, sent.reason === 'content_note' ? 'content_note' : 'report', {
    bookId,
    about: report.id,
    status: 'pending',
    detail: sent.proposed_tag ? { tag: sent.proposed_tag } : {},
  });
  if (holdsAtOnce(service, report)) return true;
  startLater(service, 'report', report.id, REVIEW_MS);
  return false;
}

/** What families say about the catalogue and the app. */
export function reportRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  /** The title of a list, the family's or the service's own. */
  const listTitle = (who: Member, id: string, lang: 'zh' | 'en') => {
    // The family's own list goes before one of the service's with the same id.
    const row =
      getRow(db, who.familyId, 'book_lists', id) ?? getRow(db, EVERYBODY, 'book_lists', id);
    // A title is either plain text or a text for each language; without one for `lang` the result
    // is null.
    const title = row && valuesOf(row).title;
    return typeof title === 'string' ? title : ((title as Record<string, string>)?.[lang] ?? null);
  };

  member.upload('/feedback', async ({ who, body, lang }) => {
    const ref_kind = body.textOrNull('ref_kind', 40);
    const ref_id = body.textOrNull('ref_id', 64);
    const photos = body.has('photos_base64') ? await readImages(who, body, 'photos_base64') : [];
    // Only the number of photos is kept. Without a name, two messages with the same words and
    // equally many photos count as one.
    const sent = {
      body: body.text('body', 5000),
      photos: photos.length,
      ref_kind,
      ref_id,
      reason: body.textOrNull('reason', 40),
    };
    // The list's title is kept outside `sent`, so renaming the list doesn't make a repeated
    // message look new.
    const list = ref_kind === 'list' && ref_id ? listTitle(who, ref_id, lang) : null;
    const data: Feedback = { ...sent, ref_title: list, status: 'open', lang };
    const { report, isNew } = takeReport(service, who, 'feedback', sent, {
      name: nameIn(body),
      data,
    });
    if (!isNew) return;
    startLater(service, 'feedback', report.id, REVIEW_MS);
    const given = {
      about: report.id,
      status: 'pending',
      ...(list && { detail: { list } }),
    } as const;
    contribute(service, who, 'app_feedback', given);
  });

  member.upload<{ auto_merged: boolean }>('/books/:id/report', ({ who, param, body }) => {
    const sent = {
      reason: body.required('reason', 40),
      note: body.textOrNull('note'),
      proposed_title: body.textOrNull('proposed_title', 300),
      proposed_author: body.textOrNull('proposed_author', 300),
      proposed_tag: body.textOrNull('proposed_tag', 40),
      proposed_how: body.textOrNull('proposed_how', 40),
      proposed_scope: body.textOrNull('proposed_scope', 40),
      proposed_where: body.textOrNull('proposed_where', 200),
    };
    const { id } = theBook(service, who, param('id'));
    // The report, its contribution and its review are written in one transaction, so a failure
    // leaves none of them behind.
    const take = () => reportBook(service, who, id, sent, nameIn(body));
    return { auto_merged: db.transaction(take) };
  });

  member.post<{ ok: boolean }>('/books/:id/complaints', ({ who, param, body }) => {
    const bookId = theBook(service, who, param('id')).id;
    const kind = body.required('kind', 20);
    if (kind !== 'book' && kind !== 'user') throw new Refusal(400, 'invalid_field');
    const sent = {
      kind,
      reason: body.required('reason', 40),
      note: body.textOrNull('note'),
    } as const;
    const data: Complaint = { ...sent, status: 'open' };
    // No name is passed, so the same complaint by the same person about the same book is kept
    // once. The answer is the same either way.
    const { report, isNew } = takeReport(service, who, 'complaint', sent, { bookId, data });
    if (isNew) startLater(service, 'complaint', report.id, REVIEW_MS);
    return { ok: true };
  });

  member.get<MyReports>('/me/reports', ({ who }) => {
    // `rowid` settles the order of reports that have the same `created_at`.
    const all = db.all<Report>(
      'SELECT * FROM user_reports WHERE user_id = ? ORDER BY created_at DESC, rowid DESC',
      who.userId,
    );
    const of = (kind: Report['kind']) => all.filter((report) => report.kind === kind);
    return {
      feedback: of('feedback').map((report) => {
        const { id, created_at } = report;
        return { status: 'open', body: '', ...dataOf<Partial<Feedback>>(report), id, created_at };
      }),
      reports: of('report').map((report) => reportItem(service, report.id)!),
      proposals: of('correction').flatMap((report) => dataOf<Correction>(report).items),
      complaints: of('complaint').map((report) => {
        const { id, created_at, book_id } = report;
        // The title is looked up now rather than stored, and is null if the book isn't found.
        const book_title = getBook(db, book_id!)?.title ?? null;
        return { ...dataOf<Complaint>(report), id, created_at, book_id, book_title };
      }),
    };
  });
}
