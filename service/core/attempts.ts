import { type Service } from './service';

export const ATTEMPTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS attempts (key TEXT NOT NULL, at INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS attempts_key ON attempts (key, at);
CREATE INDEX IF NOT EXISTS attempts_at ON attempts (at);
`;

const DAY_MS = 86_400_000;

/** Remembers for a day that somebody tried something that has a limit. */
export function noteAttempt({ db, now }: Service, key: string): void {
  db.run('DELETE FROM attempts WHERE at < ?', now() - DAY_MS);
  db.run('INSERT INTO attempts (key, at) VALUES (?, ?)', key, now());
}

export function countAttempts({ db, now }: Service, key: string, withinMs: number): number {
  const sql = 'SELECT COUNT(*) AS n FROM attempts WHERE key = ? AND at > ?';
  return db.get<{ n: number }>(sql, key, now() - withinMs)!.n;
}

/**
 * Counts an attempt, such as a typed code, before it is checked: of many that come at once, each
 * would otherwise still be allowed. Callers take back what shouldn't count, such as a right code.
 * False when there have been too many.
 */
export function mayAttempt(service: Service, key: string, most: number, withinMs: number): boolean {
  if (countAttempts(service, key, withinMs) >= most) return false;
  noteAttempt(service, key);
  return true;
}

export const takeAttemptBack = ({ db }: Service, key: string) =>
  db.run('DELETE FROM attempts WHERE rowid = (SELECT MAX(rowid) FROM attempts WHERE key = ?)', key);
