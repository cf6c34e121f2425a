import { type Db, type Value } from '../core/database';
import { nextRev, type Row, valuesOf } from '../core/rows';
import { type State } from './merge-row';
import { type Push } from './pushes';
import { type SentRow, withPresentIds } from './read-row';

/** A row as it stood under one of its revisions. */
export type Version = State & {
  /** Some phone has it so, and sent it under these names; the family's row was another one. */
  sentAs: string | null;
};

type Stored = Pick<Row, 'deleted' | 'data'> & { sent_as: string | null };

export const stateOf = (row: Pick<Row, 'deleted' | 'data'>): State => ({
  deleted: row.deleted === 1,
  values: valuesOf(row),
});

export const sentAs = ({ id, clientRev }: SentRow): string => `${id}@${clientRev}`;

/**
 * All that a family's row has been, and is. Without `rev` among the columns, or with a bare NULL, SQLite
 * would read and sort them all for each question.
 */
const VERSIONS = `
  SELECT rev, deleted, data, sent_as FROM (
    SELECT family_id, tab, id, rev, deleted, data, sent_as FROM row_versions
    UNION ALL
    SELECT family_id, tab, id, rev, deleted, data, CAST(NULL AS TEXT) FROM rows
  ) WHERE family_id = ? AND tab = ? AND id = ?`;

type Named = Pick<Row, 'tab' | 'id'>;

const find = ({ service, who }: Push, { tab, id }: Named, which: string, ...values: Value[]) =>
  service.db.all<Stored>(`${VERSIONS} AND ${which}`, who.familyId, tab, id, ...values);

/** With the ids that its books and children have now. */
const versionOf = ({ service, who }: Push, stored: Stored): Version => {
  const { deleted, values } = stateOf(stored);
  return { deleted, values: withPresentIds(service, who, values), sentAs: stored.sent_as };
};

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

/** The row as it stood under just this revision. */
export function versionAt(push: Push, row: Named, rev: number): Version | null {
  const [stored] = find(push, row, 'rev = ?', rev);
  return stored ? versionOf(push, stored) : null;
}

/**
 * What a phone knew that has seen this revision. Where none is kept under it, as in a data file of
 * earlier days or one that was restored, the last one before it counts, or else the first.
 */
export function versionUpTo(push: Push, row: Named, rev: number): Version | null {
  const familys = 'sent_as IS NULL';
  const [last] = find(push, row, `rev <= ? AND ${familys} ORDER BY rev DESC LIMIT 1`, rev);
  if (last) return versionOf(push, last);
  const [first] = find(push, row, `${familys} ORDER BY rev LIMIT 1`);
  // Of a deletion that came later the phone can't have known.
  return first ? versionOf(push, { ...first, deleted: rev === 0 ? first.deleted : 0 }) : null;
}

/** So many changes of a row are looked through at most: each is read whole. */
const LOOKED_THROUGH = 20;

/** What the row was before its phone was signed in, as far as that phone may have sent it. */
export function versionsBefore(push: Push, sent: SentRow, row: Row | null): Version[] {
  const between = `rev > ? AND rev <= ? ORDER BY rev DESC LIMIT ${LOOKED_THROUGH}`;
  const of = (named: Named) => find(push, named, between, sent.clientRev, push.signInRev);
  const familys = of(sent).filter((version) => !version.sent_as);
  const phones = of(row ?? sent).filter((version) => version.sent_as === sentAs(sent));
  return [...familys, ...phones].map((version) => versionOf(push, version));
}

/** Whether a phone has told what the row was under this lost revision, or a later one. */
export const isTold = ({ service, who }: Push, { tab, id }: Named, rev: number): boolean =>
  service.db.get(
    `SELECT 1 FROM row_versions JOIN counter_gaps ON last < rev AND next > rev
     WHERE family_id = ? AND tab = ? AND id = ? AND rev >= ? LIMIT 1`,
    ...[who.familyId, tab, id, rev],
  ) !== undefined;
