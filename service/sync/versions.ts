import { type Db, type Value } from '../core/database';
import { nextRev, type Row, valuesOf } from '../core/rows';
import { type State } from './merge-row';
import { type Push } from './pushes';
import { type SentRow, withPresentIds } from './read-row';

/** A row as it stood under one of its revisions. */
type Version = State & {
  /**
   * Null for a version of the family's row. Otherwise only a phone had the row like this: the id
   * and revision under which it has sent the row.
   */
  sentAs: string | null;
};

type Stored = Pick<Row, 'deleted' | 'data'> & { sent_as: string | null };

export const stateOf = (row: Pick<Row, 'deleted' | 'data'>): State => ({
  deleted: row.deleted === 1,
  values: valuesOf(row),
});

const sentAs = ({ id, clientRev }: SentRow): string => `${id}@${clientRev}`;

/**
 * All versions of a family's row, the present one included. If `rev` weren't among the columns, or
 * NULL had no type, SQLite would read and sort all of them for each query.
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

/** The state of a row, with the present ids of the books, the child and the place that it names. */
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
 * Keeps the row as a phone has it, as a version with a revision of its own. When the phone changes
 * the row, it names this revision. So the service can tell what was changed.
 */
export function keepSent(db: Db, row: Row, sent: SentRow): number {
  const rev = nextRev(db);
  keep(db, row, sent, rev, sentAs(sent));
  return rev;
}

/**
 * Notes what the row was under a revision that the service has lost. If the phone has changed the
 * row since, this version isn't the family's, but it still tells that there was such a revision.
 */
export const keepLost = (db: Db, row: Row, sent: SentRow): void =>
  keep(db, row, sent, sent.clientRev, sent.isAgain ? null : sentAs(sent));

/** The row as it stood under just this revision. */
export function versionAt(push: Push, row: Named, rev: number): Version | null {
  const [stored] = find(push, row, 'rev = ?', rev);
  return stored ? versionOf(push, stored) : null;
}

/**
 * The newest version of the family's row up to this revision. If none so old is kept, because the
 * data file was restored or comes from an earlier version of the service, returns the oldest one.
 */
export function versionUpTo(push: Push, row: Named, rev: number): Version | null {
  const familys = 'sent_as IS NULL';
  const [last] = find(push, row, `rev <= ? AND ${familys} ORDER BY rev DESC LIMIT 1`, rev);
  if (last) return versionOf(push, last);
  const [first] = find(push, row, `${familys} ORDER BY rev LIMIT 1`);
  // This version is newer than what the phone knew, so the phone can't have known of a deletion.
  // But a row without a revision was made on the phone, and so was its first version.
  return first ? versionOf(push, { ...first, deleted: rev === 0 ? first.deleted : 0 }) : null;
}

/** At most this many versions of a row are compared, since each has to be read whole. */
const LOOKED_THROUGH = 20;

/**
 * What a phone may have sent of the row before it was signed in anew: what the family's row has
 * been since the revision that the phone names, and what was kept of the phone's own versions.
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

/**
 * Whether a phone has already told what the row was under this lost revision, or under a later lost
 * one.
 */
export const isTold = ({ service, who }: Push, { tab, id }: Named, rev: number): boolean =>
  service.db.get(
    `SELECT 1 FROM row_versions JOIN counter_gaps ON last < rev AND next > rev
     WHERE family_id = ? AND tab = ? AND id = ? AND rev >= ? LIMIT 1`,
    ...[who.familyId, tab, id, rev],
  ) !== undefined;
