import { createHash } from 'node:crypto';

import {
  type MyReports,
  type ProposalAnswer,
  type ProposalItem,
  type ProposalScan,
} from '@/api/wire/contributions';

import { type Callers, type Member } from '../core/callers';
import { type Endings, startLater } from '../core/later';
import { readImages } from '../core/photos';
import { missing } from '../core/refusal';
import { localTime, newId, type Service } from '../core/service';
import { type Book, getBook, updateBook } from './catalogue';
import { entryOf } from './page-evidence';
import { recognise, type Seen } from './recognise';
import { theBook } from './shelf';

const CHECKING_MS = 20_000;

/** Each carries its sender and a hash of what was sent: what arrives twice is there once. */
export const REPORTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS user_reports (
  id TEXT PRIMARY KEY,
  user_id TEXT NOT NULL,
  sha TEXT NOT NULL,
  kind TEXT NOT NULL,
  book_id TEXT,
  data TEXT NOT NULL,
  created_at TEXT NOT NULL,
  UNIQUE (user_id, sha)
);
`;

type Report = {
  id: string;
  user_id: string;
  kind: 'feedback' | 'report' | 'correction' | 'scan';
  book_id: string | null;
  data: string;
  created_at: string;
};

type Correction = { note: string | null; items: (ProposalItem & { reads: boolean })[] };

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

const dataOf = <T>({ data }: Report): T => JSON.parse(data) as T;

const getReport = ({ db }: Service, id: string) =>
  db.get<Report>('SELECT * FROM user_reports WHERE id = ?', id);

const keep = ({ db }: Service, id: string, data: object) =>
  db.run('UPDATE user_reports SET data = ? WHERE id = ?', JSON.stringify(data), id);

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
    if (!field || !value || (!item.reads && item.value !== value)) {
      return { ...item, ai_verdict: {} };
    }
    correct(service, report.book_id!, field, value);
    return { ...item, value, status: 'adopted', ai_verdict: {} };
  });
  keep(service, id, { ...correction, items });
}

function endScan(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const scan = dataOf<ProposalScan>(report);
  const book = getBook(service.db, report.book_id!)!;
  const page = printed(service, book.id);
  if (scan.outcome) return void keep(service, id, { ...scan, status: 'done' });
  if (!page) return void keep(service, id, { status: 'done', outcome: 'held' });
  const items = CORRECTED.flatMap((field) => {
    const value = page[field];
    if (!value || String(book[field] ?? '') === value) return [];
    correct(service, book.id, field, value);
    return { status: 'adopted', field, value };
  });
  keep(service, id, { status: 'done', outcome: items.length > 0 ? 'changed' : 'no_diff', items });
}

export const REPORT_ENDINGS: Endings = { correction: endChecking, 'proposal-scan': endScan };

/** What families say about the catalogue and the app. */
export function reportRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  const take = (
    { userId }: Member,
    kind: Report['kind'],
    sent: unknown,
    { book = null, data }: { book?: Book | null; data: object },
  ): { report: Report; isNew: boolean } => {
    const about = JSON.stringify([kind, book?.id, sent]);
    const sha = createHash('sha256').update(about).digest('hex');
    const find = () =>
      db.get<Report>('SELECT * FROM user_reports WHERE user_id = ? AND sha = ?', userId, sha);
    const known = find();
    if (known) return { report: known, isNew: false };
    db.run(
      'INSERT INTO user_reports VALUES (?, ?, ?, ?, ?, ?, ?)',
      newId(service),
      userId,
      sha,
      kind,
      book?.id ?? null,
      JSON.stringify(data),
      localTime(service.now()),
    );
    return { report: find()!, isNew: true };
  };

  member.upload('/feedback', ({ who, body }) => {
    const data = {
      body: body.text('body', 5000),
      photos: body.has('photos_base64') ? readImages(body, 'photos_base64').length : 0,
      ref_kind: body.textOrNull('ref_kind', 40),
      ref_id: body.textOrNull('ref_id', 64),
      reason: body.textOrNull('reason', 40),
    };
    take(who, 'feedback', data, { data });
  });

  member.upload<{ auto_merged: boolean }>('/books/:id/report', ({ who, param, body }) => {
    const data = {
      reason: body.required('reason', 40),
      note: body.textOrNull('note'),
      proposed_title: body.textOrNull('proposed_title', 300),
      proposed_tag: body.textOrNull('proposed_tag', 40),
    };
    take(who, 'report', data, { book: theBook(service, who, param('id')), data });
    return { auto_merged: false };
  });

  const scan = (who: Member, book: Book, sha: string, seen: Seen[]): ProposalAnswer => {
    const other = seen.find(({ entry }) => entry && entry !== entryOf(book, null));
    const outcome = seen.every(({ unclear }) => unclear) ? 'unreadable' : other && 'other_book';
    const data = { status: 'checking', outcome };
    const { report, isNew } = take(who, 'scan', sha, { book, data });
    if (isNew) startLater(service, 'proposal-scan', report.id, CHECKING_MS);
    return { scan_id: report.id, status: 'checking' };
  };

  member.upload<ProposalAnswer>('/books/:id/proposals', async ({ who, param, body }) => {
    const book = theBook(service, who, param('id'));
    const hasPhotos = body.has('evidence_images_base64');
    const photos = hasPhotos ? readImages(body, 'evidence_images_base64') : [];
    const shas = photos.map((photo) => createHash('sha256').update(photo).digest('hex'));
    const seen = await Promise.all(photos.map(recognise));
    if (hasPhotos && body.flag('read_all')) return scan(who, book, shas.join(), seen);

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
    const { report, isNew } = take(who, 'correction', sent, { book, data: { note, items } });
    if (isNew && hasPhotos) startLater(service, 'correction', report.id, CHECKING_MS);
    const kept = dataOf<Correction>(report).items;
    return {
      status: hasPhotos ? 'checking' : 'open',
      items: kept.map(({ id, status }) => ({
        status: hasPhotos && status === 'open' ? 'checking' : status,
        proposal_id: id,
      })),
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
        return { status: 'open', body: '', ...dataOf<object>(report), id, created_at };
      }),
      reports: of('report').map((report) => {
        return { reason: 'other', ...dataOf<object>(report), id: report.id, status: 'open' };
      }),
      proposals: of('correction').flatMap((report) => dataOf<Correction>(report).items),
      complaints: [],
    };
  });
}
