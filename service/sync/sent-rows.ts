import { type Member } from '../core/callers';
import { type Db } from '../core/database';
import { type Service } from '../core/service';
import { type Row } from './rows';

/**
 * What each phone last sent of a row, to know it again when only the answer was lost. Kept for good:
 * a phone may lie in a drawer for months before it sends the row again.
 */
export const SENT_ROWS_SCHEMA = `
CREATE TABLE IF NOT EXISTS sent_rows (
  family_id TEXT,
  session_id TEXT NOT NULL,
  row_key TEXT NOT NULL,
  print TEXT NOT NULL,
  rev INTEGER NOT NULL,
  became TEXT,
  is_held INTEGER NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (session_id, row_key)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS sent_rows_family ON sent_rows (family_id, row_key);
`;

export type SentRow = {
  print: string;
  rev: number;
  /** The row that the family had already, when it took the place of the one that was sent. */
  became: string | null;
  /** The phone holds the row exactly as it is here. */
  isHeld: boolean;
};

/** After a new sign-in, by whomever of the family, a phone sends on what it had begun to send before. */
export const lastSent = (db: Db, who: Member, key: string, print: string): SentRow | undefined =>
  db.get<SentRow>(
    `SELECT print, rev, became FROM sent_rows
     WHERE row_key = ? AND (session_id = ? OR (family_id = ? AND print = ?))
     ORDER BY session_id = ? DESC, rev DESC LIMIT 1`,
    ...[key, who.id, who.familyId, print, who.id],
  );

export const noteSent = ({ db, now }: Service, who: Member, key: string, row: SentRow) =>
  db.run(
    `INSERT OR REPLACE INTO sent_rows
       (family_id, session_id, row_key, print, rev, became, is_held, at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
    ...[who.familyId, who.id, key, row.print, row.rev, row.became, row.isHeld ? 1 : 0, now()],
  );

/** Who names a push of another session has its phone, which signed in anew before the answer came. */
export function followPhone(db: Db, who: Member, session: string): void {
  if (session === who.id) return;
  db.run(
    'UPDATE OR IGNORE sent_rows SET session_id = ?, is_held = 0 WHERE session_id = ?',
    ...[who.id, session],
  );
}

/** Whether the row is as this phone has sent it. Sent back, it would undo what was changed there since. */
export const isHeld = (db: Db, who: Member, { tab, id, rev }: Row): boolean =>
  Boolean(
    db.get(
      `SELECT 1 FROM sent_rows WHERE session_id = ? AND row_key = ? AND rev = ? AND is_held = 1`,
      ...[who.id, `${tab}:${id}`, rev],
    ),
  );

/** A phone that downloads everything anew holds none of what it once sent. */
export const forgetHeld = (db: Db, who: Member) =>
  db.run('UPDATE sent_rows SET is_held = 0 WHERE session_id = ? AND is_held = 1', who.id);
