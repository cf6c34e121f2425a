import { type SetIsbnCheck, type VolumeName } from '@/api/wire/sets';

import { startLater } from '../../core/later';
import { addNews } from '../../core/news';
import { localTime, newId, type Service } from '../../core/service';
import { type Book, getBook } from '../catalogue';
import { bookBehind } from '../find-book';
import { type Contributor } from '../ledger';
import { REVIEW_MS } from '../reports/review';
import { isInvented } from '../who-has';

/** What families say of a box that others have too is looked at first. */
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
  /** Titles by their places in the set, with the one that it is about. */
  volumes: string[];
  self_no: number;
  have_all: boolean;
  /** Of a new set. */
  set_title: string;
};
/** What a family has said of a book: which volumes it has, or whose number it carries. */
type Said = {
  list: { volumes: VolumeName[]; isWhole: boolean };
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

/** Whoever sends it again has changed it, or lost the answer. */
export function openCase<K extends Kind>(
  service: Service,
  kind: K,
  { userId, familyId }: Contributor,
  bookId: string,
  said: Said[K],
): { status: 'open' } {
  service.db.run(
    `INSERT OR REPLACE INTO isbn_cases VALUES (?, ?, ?, 'open', ?)`,
    ...[kind, familyId, bookId, JSON.stringify({ ...said, user_id: userId })],
  );
  startLater(service, 'isbn-case', JSON.stringify([kind, familyId, bookId]), REVIEW_MS);
  return { status: 'open' };
}

/** Each makes a book what the family has said; false where that is no longer possible. */
type Changes = { [K in Kind]: (who: Contributor, book: Book, said: Said[K]) => boolean };

/** Families are believed, unless the service knows better or somebody else was quicker. */
export function endCase(service: Service, about: string, changes: Changes): void {
  const { db } = service;
  const [kind, familyId, bookId] = JSON.parse(about) as [Kind, string, string];
  const row = find(service, kind, familyId, bookId);
  // When two families become one, one of two lists is left.
  if (!row) return;
  const { user_id: userId, ...said } = JSON.parse(row.asked);
  const book = getBook(db, bookBehind(service, familyId, bookId))!;
  const who = { userId, familyId, childId: null };
  const holds = !isInvented(book) && changes[kind](who, book, said);
  db.run(
    'UPDATE isbn_cases SET status = ? WHERE kind = ? AND family_id = ? AND book_id = ?',
    ...[holds ? 'applied' : 'rejected', kind, familyId, bookId],
  );
  tell(service, userId, book, holds);
}

function tell(service: Service, user: string, book: Book, holds: boolean): void {
  const { title, isbn, kind } = book;
  const said = holds
    ? {
        title: { zh: `《${title}》核对好了`, en: `“${title}” has been checked` },
        body: {
          zh: '按你说的改好了，有这套书的家庭都能看到。',
          en: 'It is as you said now, for every family that has it.',
        },
      }
    : {
        title: { zh: `《${title}》没有按你说的改`, en: `“${title}” stays as it is` },
        body:
          kind === 'single'
            ? { zh: '它在目录里就是一本书。', en: 'The catalogue has it as a single book.' }
            : {
                zh: '它已经有分册了，和你写的不一样。缺哪一册，可以在它的页面上补。',
                en: 'It has its volumes already, and they differ from yours. What is missing can be added on its page.',
              },
      };
  addNews(service, { user }, 'broadcasts', {
    id: newId(service),
    ...said,
    ...(isbn && { link: `app:book/${isbn}` }),
    at: localTime(service.now()),
  });
}
