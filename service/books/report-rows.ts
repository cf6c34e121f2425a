import { createHash } from 'node:crypto';

import { type InsightReport, type ProposalItem } from '@/api/wire/contributions';

import { type Member } from '../core/callers';
import { localTime, newId, type Service } from '../core/service';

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

export type Report = {
  id: string;
  user_id: string;
  kind: 'feedback' | 'report' | 'correction' | 'scan' | 'complaint';
  book_id: string | null;
  data: string;
  created_at: string;
};

export type BookReport = Pick<InsightReport, 'reason' | 'note'> &
  Partial<Omit<InsightReport, 'photo_base64'>>;

export type Correction = { note: string | null; items: (ProposalItem & { reads: boolean })[] };

export const dataOf = <T>({ data }: Report): T => JSON.parse(data) as T;

export const getReport = ({ db }: Service, id: string) =>
  db.get<Report>('SELECT * FROM user_reports WHERE id = ?', id);

export const keepReport = ({ db }: Service, id: string, data: object) =>
  db.run('UPDATE user_reports SET data = ? WHERE id = ?', JSON.stringify(data), id);

export function takeReport(
  service: Service,
  { userId }: Pick<Member, 'userId'>,
  kind: Report['kind'],
  sent: unknown,
  { bookId = null, data }: { bookId?: string | null; data: object },
): { report: Report; isNew: boolean } {
  const { db } = service;
  const about = JSON.stringify([kind, bookId ?? undefined, sent]);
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
    bookId,
    JSON.stringify(data),
    localTime(service.now()),
  );
  return { report: find()!, isNew: true };
}
