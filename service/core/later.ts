import { isDiskFull } from './database';
import { type Service } from './service';

export const LATER_SCHEMA = `
CREATE TABLE IF NOT EXISTS later (
  kind TEXT NOT NULL,
  about TEXT NOT NULL,
  due INTEGER NOT NULL,
  PRIMARY KEY (kind, about)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS later_due ON later (due);
`;

/** What is done when work of each kind is due; `about` is what `startLater` was given. */
export type Endings = Record<string, (service: Service, about: string) => void>;

/** Notes work that is due once `ms` have passed on the service's clock. */
export function startLater(
  { db, now }: Pick<Service, 'db' | 'now'>,
  kind: string,
  about: string,
  ms: number,
): void {
  db.run(
    'INSERT OR REPLACE INTO later (kind, about, due) VALUES (?, ?, ?)',
    kind,
    about,
    now() + ms,
  );
}

export const isUnderWay = ({ db }: Service, kind: string, about: string): boolean =>
  Boolean(db.get('SELECT 1 FROM later WHERE kind = ? AND about = ?', kind, about));

/** After this long, the rest of the work is left for later, so that no answer waits for all of it. */
const LONGEST_MS = 200;
/** At least this many pieces of work are completed each time, however slow the machine is. */
const ALWAYS = 20;

/**
 * Completes the work that is due; called before each answer, and by a timer. Work that fails is
 * given up, since it would stand in the way of every later answer.
 */
export function endWhatIsDue(service: Service, endings: Endings): void {
  const { db, now } = service;
  const next = 'SELECT kind, about FROM later WHERE due <= ? ORDER BY due LIMIT 1';
  const start = performance.now();
  for (let ended = 0; ended < ALWAYS || performance.now() - start < LONGEST_MS; ended += 1) {
    const work = db.get<{ kind: string; about: string }>(next, now());
    if (!work) return;
    const drop = () =>
      db.run('DELETE FROM later WHERE kind = ? AND about = ?', work.kind, work.about);
    try {
      db.transaction(() => {
        drop();
        endings[work.kind]?.(service, work.about);
      });
    } catch (error) {
      console.error(error);
      if (isDiskFull(error)) return;
      drop();
    }
  }
}
