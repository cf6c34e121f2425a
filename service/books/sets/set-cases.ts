import { type SetIsbnCheck, type VolumeName } from '@/api/wire/sets';

import { type Endings, startLater } from '../../core/later';
import { addNews } from '../../core/news';
import { localTime, newId, type Service } from '../../core/service';
import { getBook } from '../catalogue';
import { type Contributor } from '../ledger';
import { REVIEW_MS } from '../reports/review';

/** What families say about the volumes or the ISBN of an invented book, and the state of each review. */
export const SET_CASES_SCHEMA = `
CREATE TABLE IF NOT EXISTS isbn_cases (
  kind TEXT NOT NULL,
  family_id TEXT NOT NULL,
  book_id TEXT NOT NULL,
  status TEXT NOT NULL,
  asked TEXT NOT NULL,
  PRIMARY KEY (kind, family_id, book_id)
) WITHOUT ROWID;
`;

export type Numbered = {
  /** The titles of the set's volumes in order. The book in question is the one at `self_no`, counted from 1. */
  volumes: string[];
  self_no: number;
  have_all: boolean;
  /** What the set is to be called, if a book is put into one. */
  set_title: string;
};
/**
 * What a family has said of a book: its volumes (`list`), or that its ISBN is that of a whole set
 * (`set`) or of one volume (`volume`).
 */
type Said = {
  list: { volumes: VolumeName[] };
  set: Numbered;
  volume: Numbered;
};
type Kind = keyof Said;

const find = ({ db }: Service, ...named: string[]) =>
  db.get<{ status: string; asked: string }>(
    'SELECT status, asked FROM isbn_cases WHERE kind = ? AND family_id = ? AND book_id = ?',
    ...named,
  );

export function caseOf(
  service: Service,
  kind: Kind,
  familyId: string,
  bookId: string,
): NonNullable<SetIsbnCheck['case']> | null {
  const row = find(service, kind, familyId, bookId);
  return row ? { status: row.status, ...JSON.parse(row.asked) } : null;
}

/**
 * Keeps what a family has said until it is reviewed. A second request takes the place of the first:
 * the family has changed it, or the answer was lost.
 */
export function openCase<K extends Kind>(
  service: Service,
  kind: K,
  { userId, familyId }: Contributor,
  bookId: string,
  said: Said[K],
): { status: 'open' } {
  service.db.run(
    `INSERT OR REPLACE INTO isbn_cases (kind, family_id, book_id, status, asked)
       VALUES (?, ?, ?, 'open', ?)`,
    ...[kind, familyId, bookId, JSON.stringify({ ...said, user_id: userId })],
  );
  startLater(service, 'isbn-case', JSON.stringify([kind, familyId, bookId]), REVIEW_MS);
  return { status: 'open' };
}

/** Turns down what a family has said of a book that the service has made up, and tells the user why. */
function endCase(service: Service, about: string): void {
  const { db } = service;
  const [kind, familyId, bookId] = JSON.parse(about) as [Kind, string, string];
  const row = find(service, kind, familyId, bookId);
  // Two families that became one may both have had a case about the book; only one case is kept.
  if (!row) return;
  const closed = `UPDATE isbn_cases SET status = 'rejected'
    WHERE kind = ? AND family_id = ? AND book_id = ?`;
  db.run(closed, kind, familyId, bookId);
  const { user_id: user } = JSON.parse(row.asked);
  const { title, isbn, kind: is } = getBook(db, bookId)!;
  const body =
    is === 'single'
      ? { zh: '书目里它就是单独的一本书。', en: 'The catalogue has it as a single book.' }
      : {
          zh: '它已经有分册了，和你写的不一样。缺哪一册，可以在它的页面上补。',
          en: 'It has its volumes already, and they differ from yours. What is missing can be added on its page.',
        };
  addNews(service, { user }, 'broadcasts', {
    id: newId(service),
    title: { zh: `《${title}》没有按你说的改`, en: `“${title}” stays as it is` },
    body,
    ...(isbn && { link: `app:book/${isbn}` }),
    at: localTime(service.now()),
  });
}

export const SET_CASE_ENDINGS: Endings = { 'isbn-case': endCase };
