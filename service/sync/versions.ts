import { type Db } from '../core/database';
import { type State } from './merge-row';
import { type SentRow } from './read-row';
import { nextRev, type Row, valuesOf } from './rows';

/** A row as it stood under one of its revisions. */
export type Version = State & {
  rev: number;
  /** Some phone has it so, and sent it under these names; the family's row was another one. */
  sentAs: string | null;
};

type Stored = Pick<Row, 'rev' | 'deleted' | 'data'> & { sent_as: string | null };

export const stateOf = (row: Pick<Row, 'deleted' | 'data'>): State => ({
  deleted: row.deleted === 1,
  values: valuesOf(row),
});

export const sentAs = ({ id, clientRev }: SentRow): string => `${id}@${clientRev}`;

/** All that a family's row has been, its present state last. */
export const versionsOf = (db: Db, familyId: string, tab: string, id: string): Version[] =>
  db
    .all<Stored>(
      `SELECT rev, deleted, data, sent_as FROM row_versions
       WHERE family_id = ?1 AND tab = ?2 AND id = ?3
       UNION ALL
       SELECT rev, deleted, data, NULL FROM rows WHERE family_id = ?1 AND tab = ?2 AND id = ?3
       ORDER BY rev`,
      ...[familyId, tab, id],
    )
    .map((row) => ({ ...stateOf(row), rev: row.rev, sentAs: row.sent_as }));

/**
 * Gives what a phone has of the family's row a revision of its own. Whoever goes on from it there names
 * that revision.
 */
export function keepSent(db: Db, { family_id, tab, id }: Row, sent: SentRow): number {
  const rev = nextRev(db);
  db.run(
    `INSERT INTO row_versions (family_id, tab, id, rev, deleted, data, sent_as)
     VALUES (?, ?, ?, ?, ?, ?, ?)`,
    ...[family_id, tab, id, rev, sent.deleted ? 1 : 0, JSON.stringify(sent.values), sentAs(sent)],
  );
  return rev;
}

/**
 * Phones tell what the family's row was under a number that the service has lost. Who has changed it
 * since only tells that it was there.
 */
export function keepLost(db: Db, { family_id, tab, id }: Row, sent: SentRow): void {
  const { clientRev, deleted, values, isAgain } = sent;
  db.run(
    `INSERT OR ${isAgain ? 'REPLACE' : 'IGNORE'} INTO row_versions
       (family_id, tab, id, rev, deleted, data, sent_as)
     VALUES (?, ?, ?, ?, ?, ?, ?)`,
    ...[family_id, tab, id, clientRev, deleted ? 1 : 0, JSON.stringify(values)],
    isAgain ? null : sentAs(sent),
  );
}

/**
 * What a phone knew that has seen this revision. Where none is kept under it, as in a data file of
 * earlier days or one that was restored, the last one before it counts, or else the first.
 */
export function versionUpTo(versions: Version[], revision: number): Version | null {
  const familys = versions.filter((version) => !version.sentAs);
  const last = familys.findLast(({ rev }) => rev <= revision);
  if (last || !familys[0]) return last ?? null;
  // Of a deletion that came later the phone can't have known.
  return { ...familys[0], deleted: familys[0].deleted && revision === 0 };
}
