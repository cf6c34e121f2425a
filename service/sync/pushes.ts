import {
  type AmbiguousBook,
  NOTHING_NEW,
  type SyncRequest,
  type SyncResponse,
} from '@/api/wire/sync';

import { type Member } from '../core/callers';
import { type FieldsOf } from '../core/fields';
import { currentRev, type Values } from '../core/rows';
import { type Service } from '../core/service';
import { type SentRow } from './read-row';
import { blank } from './storable';

/**
 * How long pushes are remembered. A phone may lie in a drawer for months before it names a push
 * whose answer it never got.
 */
const KEPT_MS = 400 * 86_400_000;
/**
 * A phone names at most this many pushes whose answers it never got. If it names so many, there may
 * be earlier ones that it had no room to name.
 */
const FULL = 7;

export const LONGEST_NAME = 64;

export const PUSH_SCHEMA = `
CREATE TABLE IF NOT EXISTS pushes (
  user_id TEXT NOT NULL,
  id TEXT NOT NULL,
  session_id TEXT,
  answer TEXT NOT NULL,
  rev INTEGER,
  at INTEGER NOT NULL,
  PRIMARY KEY (user_id, id)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS pushes_id ON pushes (id);
CREATE INDEX IF NOT EXISTS pushes_at ON pushes (at);
CREATE INDEX IF NOT EXISTS pushes_session ON pushes (session_id, rev);
`;

/** What became of a push; a push that arrives again gets the same answer and changes nothing. */
export type Pushed = Required<Pick<SyncResponse, 'push_revs' | 'ambiguous_books'>> & {
  id_map: Required<SyncResponse['id_map']>;
  /**
   * Sent rows that differ from the family's, or that this device isn't allowed to have. The phone
   * gets the family's row instead, or is told to delete its own.
   */
  back: [tab: string, id: string, values: Values][];
  /**
   * What this push has changed; empty if the push is repeated. `comes`: the row is new, or was
   * deleted before. `goes`: it has been deleted now.
   */
  changed: { tab: string; before: Values | null; after: Values; comes: boolean; goes: boolean }[];
  /** The books that this push has put on the shelf, or back there. */
  shelved: unknown[];
  /** The `first_unacked` that came with this push; empty if an older app has sent it. */
  first: string;
};

/** A push while its rows are being taken. */
export type Push = {
  service: Service;
  who: Member;
  pushed: Pushed;
  unheard: Unheard;
  /**
   * How far the service's revisions had come with the last push, of any phone, before this phone
   * was signed in.
   */
  signInRev: number;
};

export const nothingPushed = (): Pushed => ({
  push_revs: {},
  id_map: { books: {}, rows: {}, goals: {} },
  ambiguous_books: [],
  back: [],
  changed: [],
  shelved: [],
  first: '',
});

export function findPush({ db }: Service, who: Member, id: string): Pushed | null {
  const sql = 'SELECT answer FROM pushes WHERE user_id = ? AND id = ?';
  const row = db.get<{ answer: string }>(sql, who.userId, id);
  return row ? { ...nothingPushed(), ...JSON.parse(row.answer) } : null;
}

export function keepPush({ db, now }: Service, who: Member, id: string, pushed: Pushed): void {
  const { changed: _, ...answer } = pushed;
  // If the push is repeated, the rows that go back to the phone are read again. Of a row that the
  // family doesn't have, the phone only hears that it is deleted. So their texts aren't kept.
  const back = pushed.back.map(([tab, rowId, values]) => [tab, rowId, blank(values)]);
  db.run(
    'INSERT INTO pushes (user_id, id, session_id, answer, rev, at) VALUES (?, ?, ?, ?, ?, ?)',
    ...[who.userId, id, who.id, JSON.stringify({ ...answer, back }), currentRev(db), now()],
  );
  db.run('DELETE FROM pushes WHERE at < ?', now() - KEPT_MS);
}

export function signInRev({ db }: Service, who: Member): number {
  const last = `SELECT rev FROM pushes WHERE at < (SELECT created_at FROM sessions WHERE id = ?)
                ORDER BY at DESC, rev DESC LIMIT 1`;
  return db.get<{ rev: number | null }>(last, who.id)?.rev ?? 0;
}

/** The revisions of accepted rows, by `table:id`. */
type Revs = Map<string, number>;

/** What became of earlier pushes, whose answers the phone never heard. */
export type Unheard = {
  named: Revs;
  /** Like `named`, but with pushes that the phone may have had no room to name. */
  all: Revs;
  /** The ids of rows that the family already had, by those of the phone's own. */
  ids: Pick<Pushed['id_map'], 'rows' | 'goals'>;
  shelved: unknown[];
  questions: AmbiguousBook[];
};

export function unheardPushes(service: Service, who: Member, body: FieldsOf<SyncRequest>): Unheard {
  const { db } = service;
  const names = body.texts('unacked', 20).filter((name) => name.length <= LONGEST_NAME);
  const named = names.flatMap((id) => {
    const [push] = answersOf(db, 'id = ?', id);
    // The phone has given up on this push, and sends its rows again. The push may still be on its
    // way, so it is noted as done: when it arrives, it changes nothing.
    if (!push) keepPush(service, who, id, nothingPushed());
    return push ?? [];
  });
  const pushId = body.text('push_id', LONGEST_NAME);
  if (pushId && names.length < FULL && !findPush(service, who, pushId)) {
    // A phone that could have named more pushes has named all that are unheard. So it has got the
    // answers to all others.
    const heard = `UPDATE pushes SET session_id = NULL
      WHERE session_id = ? AND id NOT IN (SELECT value FROM json_each(?))`;
    db.run(heard, who.id, JSON.stringify(names));
  }
  const asked = Number(body.raw('since')) || 0;
  // A phone that asks for nothing new says in `heard` how far it knows the family's data.
  const since = asked === NOTHING_NEW ? Number(body.raw('heard')) || 0 : asked;
  // The phone has heard of these pushes. This is stored, because its cursor can fall back: a phone
  // may go back to its own backup.
  db.run('UPDATE pushes SET session_id = NULL WHERE session_id = ? AND rev <= ?', who.id, since);
  // All pushes that the phone hasn't heard of came with the same `first_unacked`. Others were
  // answered, or the phone has gone back to a backup of its own from before them.
  const first = body.text('first_unacked', LONGEST_NAME);
  const latest = names.length < FULL ? [] : answersOf(db, 'session_id = ?', who.id);
  const unnamed = latest.filter((push) => !first || push.first === first);
  const all = [...named, ...unnamed];
  const questions = all.flatMap((push) => push.ambiguous_books);
  const ids = {
    rows: Object.assign({}, ...all.map(({ id_map }) => id_map.rows)),
    goals: Object.assign({}, ...all.map(({ id_map }) => id_map.goals)),
  };
  const shelved = all.flatMap((push) => push.shelved ?? []);
  return { named: revsOf(named), all: revsOf(all), ids, shelved, questions };
}

/** The revision that the row got with an earlier push, if the phone may not have heard of it. */
export const unheardRev = ({ unheard }: Push, { tab, id }: SentRow) =>
  unheard.all.get(`${tab}:${id}`);

/**
 * The highest revision of the row that its phone knows, or that an unheard push of it has led to.
 */
export const reachedRev = (push: Push, sent: SentRow): number =>
  Math.max(sent.clientRev, unheardRev(push, sent) ?? 0);

const answersOf = (db: Service['db'], which: string, ...values: (string | number)[]): Pushed[] =>
  db
    .all<{ answer: string }>(`SELECT answer FROM pushes WHERE ${which}`, ...values)
    .map(({ answer }) => JSON.parse(answer));

function revsOf(pushes: Pushed[]): Revs {
  const revs: Revs = new Map();
  for (const { push_revs } of pushes) {
    for (const [key, rev] of Object.entries(push_revs)) {
      revs.set(key, Math.max(rev, revs.get(key) ?? 0));
    }
  }
  return revs;
}
