import { type Db } from './database';
import { leavePhotoLater } from './leave-photo';
import { localTime, type Service } from './service';

export type Values = Record<string, unknown>;

export type Row = {
  family_id: string;
  tab: string;
  id: string;
  rev: number;
  deleted: number;
  book_id: string | null;
  child_id: string | null;
  /**
   * The child that the row belonged to before: that child's device is told to delete it. "*" when
   * it was for all children: then the devices of all children but `child_id` are told.
   */
  left_child: string | null;
  /** 1 for a note that a child has written and keeps from the rest of the family. */
  hidden: number;
  data: string;
};

/** The family id of rows that belong to no single family, such as the service's own book lists. */
export const EVERYBODY = '';

export const ROWS_SCHEMA = `
CREATE TABLE IF NOT EXISTS counter (rev INTEGER NOT NULL);
INSERT INTO counter (rev) SELECT 0 WHERE NOT EXISTS (SELECT 1 FROM counter);
CREATE TABLE IF NOT EXISTS counter_gaps (last INTEGER PRIMARY KEY, next INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS rows (
  family_id TEXT NOT NULL,
  tab TEXT NOT NULL,
  id TEXT NOT NULL,
  rev INTEGER NOT NULL,
  deleted INTEGER NOT NULL,
  book_id TEXT,
  child_id TEXT,
  left_child TEXT,
  hidden INTEGER NOT NULL DEFAULT 0,
  data TEXT NOT NULL,
  PRIMARY KEY (family_id, tab, id)
);
CREATE INDEX IF NOT EXISTS rows_rev ON rows (family_id, rev);
-- Finds a family's rows about a book. Without the last column, SQLite would use rows_live instead, and
-- read all rows that the family has in a table.
CREATE INDEX IF NOT EXISTS rows_book ON rows (book_id, family_id, tab, deleted);
CREATE INDEX IF NOT EXISTS rows_live ON rows (family_id, tab, deleted, rev);
CREATE INDEX IF NOT EXISTS rows_printed_isbn ON rows (data ->> 'value')
  WHERE tab = 'family_book_facts' AND data ->> 'field' = 'printed_isbn';

-- The earlier versions of each family's rows, kept for good. A phone that was offline for months may
-- change a row, and the service then compares that with the version that the phone knew.
CREATE TABLE IF NOT EXISTS row_versions (
  family_id TEXT NOT NULL,
  tab TEXT NOT NULL,
  id TEXT NOT NULL,
  rev INTEGER NOT NULL,
  deleted INTEGER NOT NULL,
  data TEXT NOT NULL,
  -- NULL for a version of the family's row. Otherwise only a phone had the row like this, and this is
  -- the id and revision under which it sent the row.
  sent_as TEXT,
  PRIMARY KEY (family_id, tab, id, rev)
) WITHOUT ROWID;
DROP TABLE IF EXISTS sent_rows;
`;

/** Every change anywhere takes the next number, so that one cursor covers everything. */
export const nextRev = (db: Db): number =>
  db.get<{ rev: number }>('UPDATE counter SET rev = rev + 1 RETURNING rev')!.rev;

export const currentRev = (db: Db): number =>
  db.get<{ rev: number }>('SELECT rev FROM counter')!.rev;

/**
 * How many numbers a start of the service leaves out at least. Mostly it leaves out far more, since
 * it continues from the present time in milliseconds: so two copies of the data give out different
 * numbers. If this were much larger, quick restarts would bring the numbers ahead of the clock.
 */
const LEAST_GAP = 10_000;

/**
 * Each start of the service leaves out many numbers. Its data may be an older copy, while phones
 * have seen later changes. Without the gap, the numbers of those would be given to other changes.
 */
export function leaveGap({ db, now }: Pick<Service, 'db' | 'now'>): void {
  const last = currentRev(db);
  const next = Math.max(now(), last + LEAST_GAP);
  db.run('INSERT INTO counter_gaps (last, next) VALUES (?, ?)', last, next);
  db.run('UPDATE counter SET rev = ?', next);
}

/**
 * How far a phone with this cursor knows these data. If it has seen changes that were lost when the
 * service went back to an older copy, only what was in that copy counts.
 */
export function knownUpTo(db: Db, cursor: number): number {
  const lost = `SELECT last FROM counter_gaps WHERE last < ?1 AND (next > ?1 OR ?1 > ?2)
                ORDER BY last DESC LIMIT 1`;
  return db.get<{ last: number }>(lost, cursor, currentRev(db))?.last ?? cursor;
}

/** Whether a phone can only have this number from data that an older copy has replaced. */
export const isLost = (db: Db, rev: number): boolean =>
  Boolean(db.get('SELECT 1 FROM counter_gaps WHERE last < ?1 AND next > ?1', rev));

export const getRow = (db: Db, familyId: string, tab: string, id: string) =>
  db.get<Row>('SELECT * FROM rows WHERE family_id = ? AND tab = ? AND id = ?', familyId, tab, id);

export const valuesOf = (row: Pick<Row, 'data'>): Values => JSON.parse(row.data);

/** The rows of one table that aren't deleted. With `childId`, only those of this child. */
export function liveRows(db: Db, familyId: string, tab: string, childId?: string) {
  const sql = `SELECT * FROM rows WHERE family_id = ? AND tab = ? AND deleted = 0
               ${childId ? 'AND child_id = ?' : ''} ORDER BY rev`;
  return db
    .all<Row>(sql, familyId, tab, ...(childId ? [childId] : []))
    .map((row): Values & { id: string } => ({ id: row.id, ...valuesOf(row) }));
}

export const countRows = (db: Db, familyId: string, tab: string): number =>
  db.get<{ n: number }>(
    'SELECT COUNT(*) AS n FROM rows WHERE family_id = ? AND tab = ? AND deleted = 0',
    familyId,
    tab,
  )!.n;

/**
 * The row with another id that stands for the same thing: a family has one shelf row for each book,
 * and one row of goals for each child.
 */
export function findTwin(db: Db, familyId: string, tab: string, id: string, sent: Values) {
  const column = { family_books: 'book_id', goals: 'child_id' }[tab];
  const value = column && sent[column];
  if (typeof value !== 'string') return null;
  const sql = `SELECT * FROM rows WHERE family_id = ? AND tab = ? AND ${column} = ? AND id <> ?`;
  return db.get<Row>(sql, familyId, tab, value, id) ?? null;
}

export const withoutEmpty = (values: Values) =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== null));

export const textOrNull = (value: unknown) => (typeof value === 'string' && value ? value : null);

/** Keeps what the row is now, before it becomes something else. */
const KEEP_VERSION = `
  INSERT INTO row_versions (family_id, tab, id, rev, deleted, data)
  SELECT family_id, tab, id, rev, deleted, data FROM rows
  WHERE family_id = ? AND tab = ? AND id = ?`;

/** Writes a row whole and gives it the next revision. */
export function writeRow(
  { db, now }: Pick<Service, 'db' | 'now'>,
  familyId: string,
  tab: string,
  id: string,
  values: Values,
  options: { deleted?: boolean; hidden?: boolean } = {},
): number {
  const rev = nextRev(db);
  const child = tab === 'children' ? id : textOrNull(values.child_id);
  const before = getRow(db, familyId, tab, id);
  const left = before && before.child_id !== child ? (before.child_id ?? '*') : before?.left_child;
  const data = { ...values, created_at: values.created_at ?? localTime(now()) };
  if (before && familyId !== EVERYBODY) db.run(KEEP_VERSION, familyId, tab, id);
  db.run(
    `INSERT OR REPLACE INTO rows
       (family_id, tab, id, rev, deleted, book_id, child_id, left_child, hidden, data)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    familyId,
    tab,
    id,
    rev,
    options.deleted ? 1 : 0,
    textOrNull(values.book_id),
    child,
    left ?? null,
    options.hidden ? 1 : 0,
    JSON.stringify(data),
  );
  if (options.deleted) leavePhotoLater({ db, now }, values.avatar_url ?? values.cover_url);
  return rev;
}

/** Changes some columns of a row and keeps the others. False when there is no such row. */
export function patchRow(
  service: Pick<Service, 'db' | 'now'>,
  familyId: string,
  tab: string,
  id: string,
  change: Values,
): boolean {
  const row = getRow(service.db, familyId, tab, id);
  if (!row) return false;
  writeRow(
    service,
    familyId,
    tab,
    id,
    { ...valuesOf(row), ...change },
    {
      deleted: row.deleted === 1,
      hidden: row.hidden === 1,
    },
  );
  return true;
}

/** Fills the columns that are empty in the row with what is `known`. */
export function fillRow(
  service: Pick<Service, 'db' | 'now'>,
  familyId: string,
  tab: string,
  id: string,
  known: Values,
): void {
  const row = getRow(service.db, familyId, tab, id);
  const stored = row ? valuesOf(row) : {};
  const lacking = Object.entries(withoutEmpty(known)).filter(([name]) => stored[name] == null);
  if (lacking.length) patchRow(service, familyId, tab, id, Object.fromEntries(lacking));
}
