import { createHash } from 'node:crypto';

import {
  type MyReports,
  type ProposalAnswer,
  type ProposalItem,
  type ProposalScan,
  type ReportItem,
} from '@/api/wire/contributions';

import { mayAsk } from '../../core/ask-model';
import { type Callers, type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { startLater } from '../../core/later';
import { readImages } from '../../core/photos';
import { missing, Refusal } from '../../core/refusal';
import { EVERYBODY, getRow, valuesOf } from '../../core/rows';
import { newId, type Service } from '../../core/service';
import { type Book, getBook } from '../catalogue';
import { contribute } from '../ledger';
import { entryOf } from '../photos/printed';
import { canRead } from '../photos/read-print';
import { recognise, type Seen } from '../photos/recognise';
import {
  type BookReport,
  type Correction,
  dataOf,
  getReport,
  type Report,
  takeReport,
} from './report-rows';
import { type Complaint, type Feedback, holdsAtOnce, REVIEW_MS } from './review';
import { believeAtOnce, copyrightPages, leaveUnread } from './corrections';
import { theBook } from '../shelf';

const CHECKING_MS = 20_000;

export const correctionItems = (service: Service, id: string): ProposalItem[] => {
  const report = getReport(service, id);
  return report ? dataOf<Correction>(report).items : [];
};

export function reportItem(service: Service, id: string): ReportItem | null {
  const report = getReport(service, id);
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
  const kept = { name, bookId, data: { ...sent, status: 'open' } };
  const { report, isNew } = takeReport(service, who, 'report', sent, kept);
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

/** The name that the phone has given to its report, which tells when the same one is sent once more. */
const nameIn = (body: Fields) => body.text('report_id', 40);

/** What families say about the catalogue and the app. */
export function reportRoutes({ member }: Callers, service: Service): void {
  const { db } = service;
  void copyrightPages.goOn(service);

  /** The title of a list, the family's or the service's own. */
  const listTitle = (who: Member, id: string, lang: 'zh' | 'en') => {
    const row =
      getRow(db, who.familyId, 'book_lists', id) ?? getRow(db, EVERYBODY, 'book_lists', id);
    const title = row && valuesOf(row).title;
    return typeof title === 'string' ? title : ((title as Record<string, string>)?.[lang] ?? null);
  };

  member.upload('/feedback', async ({ who, body, lang }) => {
    const ref_kind = body.textOrNull('ref_kind', 40);
    const ref_id = body.textOrNull('ref_id', 64);
    const photos = body.has('photos_base64') ? await readImages(who, body, 'photos_base64') : [];
    const sent = {
      body: body.text('body', 5000),
      photos: photos.length,
      ref_kind,
      ref_id,
      reason: body.textOrNull('reason', 40),
    };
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
    const { report, isNew } = takeReport(service, who, 'complaint', sent, { bookId, data });
    if (isNew) startLater(service, 'complaint', report.id, REVIEW_MS);
    return { ok: true };
  });

  const read = (who: Member, reportId: string, photos: Buffer[]) => {
    if (!canRead(service, 'pages')) return leaveUnread(service, reportId, 'unread');
    if (!mayAsk(service, who.familyId, 'photo')) return leaveUnread(service, reportId, 'used_up');
    copyrightPages.start(service, who, { reportId }, reportId, { unclear: false }, photos);
  };

  const scan = (
    who: Member,
    book: Book,
    { name, sha }: { name: string; sha: string },
    photos: Buffer[],
    seen: Seen[],
  ) => {
    const expected = entryOf(book, null);
    // Only checked for invented books: any page of a real one may look a little like a known cover.
    const other = expected && seen.find(({ entry }) => entry && entry !== expected);
    const outcome = seen.every(({ unclear }) => unclear) ? 'unreadable' : other && 'other_book';
    const data = { status: 'checking', outcome };
    const { report, isNew } = takeReport(service, who, 'scan', sha, {
      name,
      bookId: book.id,
      data,
    });
    if (isNew && !outcome && !expected) read(who, report.id, photos);
    else if (isNew) startLater(service, 'proposal-scan', report.id, CHECKING_MS);
    return { scan_id: report.id, status: 'checking' };
  };

  member.upload<ProposalAnswer>('/books/:id/proposals', async ({ who, param, body }) => {
    const book = theBook(service, who, param('id'));
    const name = nameIn(body);
    const hasPhotos = body.has('evidence_images_base64');
    const photos = hasPhotos ? await readImages(who, body, 'evidence_images_base64') : [];
    const shas = photos.map((photo) => createHash('sha256').update(photo).digest('hex'));
    const seen = await Promise.all(photos.map((photo) => recognise(service, photo)));
    if (hasPhotos && body.flag('read_all')) {
      return db.transaction(() => scan(who, book, { name, sha: shas.join() }, photos, seen));
    }

    const values = Object.entries(Object(body.raw('values')) as Record<string, unknown>)
      .filter((pair): pair is [string, string] => typeof pair[1] === 'string' && pair[1] !== '')
      .slice(0, 20);
    const toRead = body.texts('read_fields').filter((name) => !values.some(([f]) => f === name));
    const item = (field: string, value: string | null) => ({
      id: newId(service),
      status: 'open',
      field: field.slice(0, 40),
      value: value?.slice(0, 300) ?? null,
      reads: value === null,
    });
    const items = [
      ...values.map(([field, value]) => item(field, value)),
      ...toRead.map((field) => item(field, null)),
    ];
    const note = body.textOrNull('note');
    const sent = { values, toRead, note, shas };
    const kept = { name, bookId: book.id, data: { note, items } };
    const report = db.transaction(() => {
      const { report: taken, isNew } = takeReport(service, who, 'correction', sent, kept);
      if (!isNew) return taken;
      startLater(service, 'correction-review', taken.id, REVIEW_MS);
      for (const { id: about, field } of items) {
        const given = { bookId: book.id, about, batchId: taken.id, detail: { field } };
        contribute(service, who, 'proposal', { ...given, status: 'pending' });
      }
      // The copyright page of an invented book is known, and needs no reading.
      if (hasPhotos && !entryOf(book, null)) read(who, taken.id, photos);
      else {
        if (hasPhotos) startLater(service, 'correction', taken.id, CHECKING_MS);
        believeAtOnce(service, taken);
      }
      return taken;
    });
    const now = correctionItems(service, report.id);
    const adopted = now.filter(({ status }) => status === 'adopted').length;
    const isDone = adopted === now.length;
    // With photos, the phone hears of all items together once they are read, even of those
    // already decided.
    if (hasPhotos && !isDone) {
      return {
        status: 'checking',
        items: now.map(({ id }) => ({ status: 'checking', proposal_id: id })),
      };
    }
    return {
      status: isDone ? 'adopted' : adopted > 0 ? 'partial' : 'open',
      items: now.map(({ id, status }) => ({ status, proposal_id: id })),
    };
  });

  member.get<ProposalScan>('/books/:id/proposal-scans/:scan', ({ who, param }) => {
    const report = getReport(service, param('scan'));
    if (report?.user_id !== who.userId) throw missing('job_not_found');
    const read = dataOf<ProposalScan>(report);
    return read.status === 'checking' ? { status: 'checking' } : read;
  });

  member.get<MyReports>('/me/reports', ({ who }) => {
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
        const book_title = getBook(db, book_id!)?.title ?? null;
        return { ...dataOf<Complaint>(report), id, created_at, book_id, book_title };
      }),
    };
  });
}
