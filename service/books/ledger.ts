import { type ContributionKind } from '@/api/contributions';
import { type ContributionStatus } from '@/api/wire/contributions';

import { type Member } from '../core/callers';
import { localTime, newId, type Service } from '../core/service';
import { type Book } from './catalogue';
import { idsOf } from './find-book';

/** What families have contributed to the shared catalogue, and what became of each contribution. */
export const CONTRIBUTIONS_SCHEMA = `
CREATE TABLE IF NOT EXISTS contributions (
  id TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  child_id TEXT,
  kind TEXT NOT NULL,
  status TEXT NOT NULL,
  batch_id TEXT,
  book_id TEXT,
  about TEXT NOT NULL,
  detail TEXT NOT NULL,
  reason TEXT,
  is_first INTEGER NOT NULL,
  created_at TEXT NOT NULL,
  settled_at TEXT,
  UNIQUE (family_id, kind, about)
);
CREATE INDEX IF NOT EXISTS contributions_user ON contributions (user_id, created_at);
CREATE INDEX IF NOT EXISTS contributions_about ON contributions (about);
CREATE INDEX IF NOT EXISTS contributions_book ON contributions (book_id);
-- In an older data file, some wait for the evaluation of a book that has become another one.
DELETE FROM contributions WHERE kind = 'first_analysis' AND status = 'pending'
  AND EXISTS (SELECT 1 FROM books WHERE id = about AND merged_into IS NOT NULL);
-- Others wait for that of a book that somebody has only looked at, which was never to be evaluated.
INSERT OR IGNORE INTO evaluations (book_id, title, is_asked, payer)
  SELECT b.id, b.title, 1, c.family_id FROM contributions c JOIN books b ON b.id = c.about
  WHERE c.kind = 'first_analysis' AND c.status = 'pending' AND COALESCE(insight, waiting) IS NULL;
`;

export type Contribution = {
  id: string;
  family_id: string;
  user_id: string;
  child_id: string | null;
  kind: ContributionKind;
  status: ContributionStatus;
  batch_id: string | null;
  book_id: string | null;
  /** The id of what was given, such as a report or a book: the same thing counts once for a family. */
  about: string;
  detail: string;
  reason: string | null;
  is_first: number;
  created_at: string;
  settled_at: string | null;
};

export type Contributor = Pick<Member, 'userId' | 'familyId' | 'childId'>;

interface Given {
  bookId?: string | null;
  /** The id of what was given, such as a report; the book's id if left out. */
  about?: string;
  batchId?: string | null;
  detail?: { tag?: string; field?: string; list?: string };
  /** `pending` until it is known whether the contribution counts; `effective` if left out. */
  status?: ContributionStatus;
  at?: string;
}

export function contribute(
  service: Service,
  { userId, familyId, childId }: Contributor,
  kind: ContributionKind,
  given: Given,
): void {
  const { db } = service;
  const { bookId = null, about = bookId ?? '', batchId = null, detail = {} } = given;
  const { status = 'effective', at = localTime(service.now()) } = given;
  const text = JSON.stringify(detail);
  // A family that corrects a shared book gets its own copy of the book, with a new id. What the
  // family has contributed under an earlier id must not count again.
  const earlier = db.all<Contribution>(
    `SELECT * FROM contributions WHERE kind = ? AND book_id IN (SELECT value FROM json_each(?))`,
    ...[kind, JSON.stringify(bookId ? idsOf(service, familyId, bookId) : [])],
  );
  const isAgain = (one: Contribution) => one.family_id === familyId && one.about === one.book_id;
  if (about === bookId && earlier.some(isAgain)) return;
  const isFirst = bookId !== null && !earlier.some((one) => one.detail === text);
  db.run(
    `INSERT OR IGNORE INTO contributions
       (id, family_id, user_id, child_id, kind, status, batch_id, book_id, about, detail, reason,
        is_first, created_at, settled_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, NULL, ?, ?, ?)`,
    newId(service),
    familyId,
    userId,
    childId,
    kind,
    status,
    batchId,
    bookId,
    about,
    text,
    isFirst ? 1 : 0,
    at,
    status === 'pending' ? null : at,
  );
}

/** Notes what became of a pending contribution, once it has been looked at. */
export function settleContribution(
  { db, now }: Service,
  kind: ContributionKind,
  about: string,
  status: ContributionStatus,
  reason: string | null = null,
): void {
  db.run(
    `UPDATE contributions SET status = ?, reason = ?, settled_at = ?
     WHERE kind = ? AND about = ? AND status = 'pending'`,
    status,
    reason,
    localTime(now()),
    kind,
    about,
  );
}

/**
 * The family's book `fromId` has become `into`. If its evaluation was to be the family's contribution, that
 * of `into` is now. If `into` has been evaluated before, nothing is left to wait for.
 */
export function awaitOther(
  { db }: Service,
  familyId: string,
  fromId: string,
  into: Pick<Book, 'id' | 'insight' | 'waiting'>,
): void {
  const pending = `family_id = ? AND about = ? AND kind = 'first_analysis' AND status = 'pending'`;
  if (!(into.insight ?? into.waiting)) {
    const move = `UPDATE OR IGNORE contributions SET about = ?, book_id = ? WHERE ${pending}`;
    db.run(move, into.id, into.id, familyId, fromId);
  }
  db.run(`DELETE FROM contributions WHERE ${pending}`, familyId, fromId);
}

export const contributionsOf = ({ db }: Service, familyId: string): Contribution[] =>
  db.all('SELECT * FROM contributions WHERE family_id = ? ORDER BY created_at, rowid', familyId);

export const counts = ({ status }: Contribution): boolean =>
  status === 'effective' || status === 'superseded';
