import { type Db, type Value } from '../core/database';
import { nextRev, type Row, valuesOf } from '../core/rows';
import { type State } from './merge-row';
import { type Push } from './pushes';
import { type SentRow, withPresentIds } from './read-row';

/** A row as it stood under one of its revisions. */
type Version = State & {
  /** Only where a phone had the row so, and the family another one: under which id and revision it came. */
  sentAs: string | null;
};

type Stored = Pick<Row, 'deleted' | 'data'> & { sent_as: string | null };

export const stateOf = (row: Pick<Row, 'deleted' | 'data'>): State => ({
  deleted: row.deleted === 1,
  values: valuesOf(row),
});

const sentAs = ({ id, clientRev }: SentRow): string => `${id}@${clientRev}`;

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

/** With the ids that what it names has now. */
export function presentState({ service, who }: Push, row: Pick<Row, 'deleted' | 'data'>): State {
  const { deleted, values } = stateOf(row);
  return { deleted, values: withPresentIds(service, who, values) };
}

const versionOf = (push: Push, stored: Stored): Version => ({
  ...presentState(push, stored),
  sentAs: stored.sent_as,
});

function keep(db: Db, { family_id, tab, id }: Row, sent: SentRow, rev: number, as: string | null) {
  db.run(
    `INSERT OR ${as ? 'IGNORE' : 'REPLACE'} INTO row_versions
       (family_id, tab, id, rev, deleted, data, sent_as)
     VALUES (?, ?, ?, ?, ?, ?, ?)`,
    ...[family_id, tab, id, rev, sent.deleted ? 1 : 0, JSON.stringify(sent.values), as],
  );
}

/**
 * Gives what a phone has of the family's row a revision of its own. Whoever goes on from it there names
 * that revision.
 */
export function keepSent(db: Db, row: Row, sent: SentRow): number {
  const rev = nextRev(db);
  keep(db, row, sent, rev, sentAs(sent));
  return rev;
}

/**
 * Notes what the family's row was under a revision that the service has lost. A phone that has changed
 * the row since only tells that it was there.
 */
export const keepLost = (db: Db, row: Row, sent: SentRow): void =>
  keep(db, row, sent, sent.clientRev, sent.isAgain ? null : sentAs(sent));

/** The row as it stood under just this revision. */
export function versionAt(push: Push, row: Named, rev: number): Version | null {
  const [stored] = find(push, row, 'rev = ?', rev);
  return stored ? versionOf(push, stored) : null;
}

/**
 * The family's row as it stood last up to this revision. Where nothing that old is kept, as in a data
 * file of earlier days or one that was restored, the first that is kept.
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

/**
 * What a phone may have sent of the row before it was signed in: all that the family has had since the
 * revision that the phone names, and what was kept of its own.
 */
export function versionsBeforeSignIn(push: Push, sent: SentRow, row: Row | null): Version[] {
  const between = `rev > ? AND rev <= ? ORDER BY rev DESC LIMIT ${LOOKED_THROUGH}`;
  const of = (named: Named) => find(push, named, between, sent.clientRev, push.signInRev);
  const own = of(sent);
  const familys = own.filter((version) => !version.sent_as);
  const kept = row && row.id !== sent.id ? of(row) : own;
  const phones = kept.filter((version) => version.sent_as === sentAs(sent));
  return [...familys, ...phones].map((version) => versionOf(push, version));
}

/** Whether some phone has told already what the row was under this lost revision, or a later one. */
export const isTold = ({ service, who }: Push, { tab, id }: Named, rev: number): boolean =>
  service.db.get(
    `SELECT 1 FROM row_versions JOIN counter_gaps ON last < rev AND next > rev
     WHERE family_id = ? AND tab = ? AND id = ? AND rev >= ? LIMIT 1`,
    ...[who.familyId, tab, id, rev],
  ) !== undefined;
