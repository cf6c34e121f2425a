import { type SetHint } from '@/api/wire/sets';

import { type Callers, type Member } from '../../core/callers';
import { type Service } from '../../core/service';
import { idsOf } from '../find-book';
import { contribute } from '../ledger';
import { theBook } from '../shelf';

export const SET_HINTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS not_sets (
  book_id TEXT NOT NULL,
  family_id TEXT NOT NULL,
  PRIMARY KEY (book_id, family_id)
) WITHOUT ROWID;
`;

/** When so many families say that a book is no set, the app stops asking whether it is one. */
const ENOUGH = 3;

/** Families say that a book is no set, though its title sounds like one. */
export function setHintRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  const hintFor = ({ familyId }: Member, bookId: string): SetHint => {
    const votes = db.all<{ family_id: string }>(
      `SELECT DISTINCT family_id FROM not_sets WHERE book_id IN (SELECT value FROM json_each(?))`,
      JSON.stringify(idsOf(service, familyId, bookId)),
    );
    return {
      suppressed: votes.length >= ENOUGH,
      voted: votes.some((vote) => vote.family_id === familyId),
    };
  };

  member.get<SetHint>('/books/:id/set-hint', ({ who, param }) =>
    hintFor(who, theBook(service, who, param('id')).id),
  );

  member.post<SetHint>('/books/:id/not-a-set', ({ who, param }) => {
    const { id } = theBook(service, who, param('id'));
    db.run('INSERT OR IGNORE INTO not_sets (book_id, family_id) VALUES (?, ?)', id, who.familyId);
    contribute(service, who, 'set_hint_vote', { bookId: id });
    return hintFor(who, id);
  });
}
