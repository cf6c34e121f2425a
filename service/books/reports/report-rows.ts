import { createHash } from 'node:crypto';

import { type InsightReport, type ProposalItem } from '@/api/wire/contributions';

import { type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { localTime, newId, type Service } from '../../core/service';
import { bookBehind } from '../find-book';

/** `sha` tells a user's reports apart, so that one that arrives twice is kept once. */
export const REPORTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS user_reports (
  id TEXT PRIMARY KEY,
  user_id TEXT NOT NULL,
  sha TEXT NOT NULL,
  kind TEXT NOT NULL,
  book_id TEXT,
  data TEXT NOT NULL,
  created_at TEXT NOT NULL,
  family_id TEXT,
  UNIQUE (user_id, sha)
);
CREATE INDEX IF NOT EXISTS user_reports_book ON user_reports (book_id);
-- In an older data file, some corrections were never decided.
INSERT OR IGNORE INTO later (kind, about, due)
  SELECT 'correction-review', id, 0 FROM user_reports
  WHERE kind = 'correction' AND instr(data, '"status":"open"');
`;

export type Report = {
  id: string;
  user_id: string;
  kind: 'feedback' | 'report' | 'correction' | 'scan' | 'complaint';
  book_id: string | null;
  data: string;
  created_at: string;
};

export type BookReport = Pick<InsightReport, 'reason' | 'note'> &
  Partial<Omit<InsightReport, 'photo_base64' | 'report_id'>>;

export type Correction = { note: string | null; items: (ProposalItem & { reads: boolean })[] };

export const dataOf = <T>({ data }: Report): T => JSON.parse(data) as T;

/**
 * A report, with the family for which it was sent. If its book has become another book since,
 * `book_id` names the other book.
 */
export function getReport(service: Service, id: string) {
  const report = service.db.get<Report & { family_id: string }>(
    // In an older data file, a report may not name its family. Then the sender's counts.
    `SELECT r.*, COALESCE(r.family_id, u.family_id, '') AS family_id
     FROM user_reports r JOIN users u ON u.id = r.user_id WHERE r.id = ?`,
    id,
  );
  const book_id = report?.book_id && bookBehind(service, report.family_id, report.book_id);
  return report && { ...report, book_id: book_id ?? null };
}

export type FamilyReport = NonNullable<ReturnType<typeof getReport>>;

export const keepReport = ({ db }: Service, id: string, data: object) =>
  db.run('UPDATE user_reports SET data = ? WHERE id = ?', JSON.stringify(data), id);

/** The name that the phone has given to its report, which tells when the same one is sent once more. */
export const nameIn = (body: Fields) => body.text('report_id', 40);

/**
 * Keeps a report, unless it is one that the phone only sends once more. Somebody may say the same
 * thing again and mean it, so phones give each report a name. Older versions of the app don't, and
 * what they say in the same words counts once.
 */
export function takeReport(
  service: Service,
  { userId, familyId }: Pick<Member, 'userId' | 'familyId'>,
  kind: Report['kind'],
  sent: unknown,
  { name, bookId = null, data }: { name?: string; bookId?: string | null; data: object },
): { report: Report; isNew: boolean } {
  const { db } = service;
  const about = JSON.stringify([kind, familyId, bookId, sent]);
  const sha = name || createHash('sha256').update(about).digest('hex');
  const find = () =>
    db.get<Report>('SELECT * FROM user_reports WHERE user_id = ? AND sha = ?', userId, sha);
  const known = find();
  if (known) return { report: known, isNew: false };
  db.run(
    `INSERT INTO user_reports (id, user_id, sha, kind, book_id, data, created_at, family_id)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
    newId(service),
    userId,
    sha,
    kind,
    bookId,
    JSON.stringify(data),
    localTime(service.now()),
    familyId,
  );
  return { report: find()!, isNew: true };
}
