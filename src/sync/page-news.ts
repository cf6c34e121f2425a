/*
 * Compares an answer of the service with the rows this phone still has, and picks out what the
 * user may want to hear. `findNews` has to run before the answer is stored: a row counts as news
 * because its local copy is missing or differs, and afterwards nothing would. It reads the old
 * rows through `localRows` and hands them to one finder for each kind of news. Nothing is written
 * or announced here; the caller gets plain data.
 */
import { type PulledRow, type SyncResponse } from '@/api/wire/sync';
import { getDb } from '@/store/db';
import { listNotedIds, listReadingLogIdsForBook } from '@/store/move-records';
import { type SyncedTable } from '@/store/schema';

import { type RemoteLog } from './listeners';
import { type PendingPick } from './slots';
import { stamp } from './stamp';

/**
 * A nudge older than three days is no longer told, for example on a phone that was offline for a
 * week.
 */
const NUDGE_LIVES_MS = 3 * 86_400_000;

interface OfChild {
  book_id: string;
  child_id: string;
}

/** News about a child's wish. */
export interface WishEvent {
  kind: 'request' | 'nudge' | 'approved' | 'declined';
  book_id: string;
  child_id: string | null;
  reason: string | null;
  note: string | null;
}

/**
 * A set that the family had made itself, and that has become one with the catalogue's set `into`.
 */
export interface MergedSet {
  title: string;
  into: string;
}

/** News in an answer of the service, which the user may want to hear. */
export interface PageNews {
  wishes: WishEvent[];
  finishes: OfChild[];
  notes: OfChild[];
  mergedSets: MergedSet[];
  remoteLogs: RemoteLog[];
  picks: PendingPick[];
}

interface Looking {
  /**
   * If true, only `picks` are looked for, and all other lists stay empty.
   */
  historic: boolean;
  isChild: boolean;
}

/**
 * A field that is left out becomes null, so it compares like an empty column.
 */
const text = (value: unknown) => (value as string | null | undefined) ?? null;

/** The rows as this phone has them before the answer is stored. */
async function localRows<T extends object>(
  table: SyncedTable,
  columns: string,
  rows: PulledRow[],
): Promise<Map<string, T>> {
  // Rows that this phone lacks are missing from the map, while rows marked as deleted are in it
  // and count as known. The ids travel as one JSON parameter, however many there are. `table` and
  // `columns` become part of the SQL itself, so they must be fixed names and never data.
  if (rows.length === 0) return new Map();
  const db = await getDb();
  const found = await db.getAll<T & { id: string }>(
    `SELECT id, ${columns} FROM ${table} WHERE id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(rows.map(({ id }) => id))],
  );
  return new Map(found.map((row) => [row.id, row]));
}

export async function findNews(answer: SyncResponse, looking: Looking): Promise<PageNews> {
  const { historic, isChild } = looking;
  const rowsOf = (table: SyncedTable) => (answer.changes?.[table] ?? []) as PulledRow[];
  const live = (table: SyncedTable) => rowsOf(table).filter(({ deleted }) => !deleted);
  const forParents = !historic && !isChild;
  const childOf = new Map(
    (answer.family?.child_accounts ?? []).map((account) => [account.id, account.child_id]),
  );
  // Gives an empty list for a user who is not a child's account, so that `flatMap` drops what
  // parents did themselves.
  const byChild = ({ user_id: user, book_id: book }: PulledRow): OfChild[] => {
    const child = childOf.get(user as string);
    return child ? [{ book_id: book as string, child_id: child }] : [];
  };

  const logs = forParents ? live('reading_logs') : [];
  // Without child accounts `byChild` would drop every note, so the lookup is spared.
  const notes = forParents && childOf.size > 0 ? live('family_notes') : [];
  const knownLogs = await localRows<{ finished: number | null }>('reading_logs', 'finished', logs);
  const knownNotes = await localRows('family_notes', 'deleted', notes);
  // A log that was here with `finished` 0 and now comes with 1 is a finish but not a remote log.
  // One that is new and finished is both.
  return {
    wishes: historic ? [] : await findWishes(live('wishlist'), isChild),
    finishes: logs
      .filter(({ id, finished }) => Number(finished) === 1 && knownLogs.get(id)?.finished !== 1)
      .flatMap(byChild),
    notes: notes.filter((note) => !note.private && !knownNotes.has(note.id)).flatMap(byChild),
    mergedSets: forParents ? await findMergedSets(rowsOf('family_sets')) : [],
    remoteLogs: logs
      .filter(({ id }) => !knownLogs.has(id))
      .map(({ id, child_id }) => ({ id, child_id: text(child_id) })),
    picks: await findPicks(answer.ambiguous_books ?? [], live('family_books')),
  };
}

async function findWishes(rows: PulledRow[], isChild: boolean): Promise<WishEvent[]> {
  const known = await localRows<{ review_status: string | null; nudged_at: string | null }>(
    'wishlist',
    'review_status, nudged_at',
    rows,
  );
  return rows.flatMap((row): WishEvent[] => {
    const before = known.get(row.id);
    const status = text(row.review_status);
    const event = { book_id: row.book_id as string, child_id: text(row.child_id) };
    if (isChild) {
      const answered = status === 'approved' || status === 'declined';
      // A child hears only of the step from pending to answered. A wish that this phone didn't
      // have as pending gives nothing.
      if (before?.review_status !== 'pending' || !answered) return [];
      const [reason, note] = [text(row.review_reason), text(row.review_note)];
      return [{ ...event, kind: status, reason, note }];
    }
    const unasked = { ...event, reason: null, note: null };
    // This also covers a wish that was declined and is pending again. It returns before the nudge
    // is looked at, so one row never gives two events.
    if (status === 'pending' && before?.review_status !== 'pending') {
      return [{ ...unasked, kind: 'request' }];
    }
    if (!row.nudged_at) return [];
    const nudgedAt = stamp(row.nudged_at);
    const age = Date.now() - new Date(nudgedAt.replace(' ', 'T')).getTime();
    // The stamps are compared as text, so both need the same form. A time that can't be parsed
    // gives NaN, which is not below the limit, and the nudge is not told.
    const isNew = nudgedAt !== before?.nudged_at && age < NUDGE_LIVES_MS;
    return isNew ? [{ ...unasked, kind: 'nudge' }] : [];
  });
}

async function findMergedSets(rows: PulledRow[]): Promise<MergedSet[]> {
  // A merged set arrives as a deleted row, which is why `findNews` passes these rows without the
  // filter of `live`.
  const merged = rows.filter((row) => row.merged_into && row.deleted);
  const known = await localRows<{ title: string; deleted: number }>(
    'family_sets',
    'title, deleted',
    merged,
  );
  return merged.flatMap((row) => {
    const set = known.get(row.id);
    // The title is the local one. Once the deletion has been stored, the same row gives no news
    // again.
    return set && !set.deleted ? [{ title: set.title, into: row.merged_into as string }] : [];
  });
}

async function findPicks(
  books: NonNullable<SyncResponse['ambiguous_books']>,
  shelf: PulledRow[],
): Promise<PendingPick[]> {
  if (books.length === 0) return [];
  const db = await getDb();
  const known = await localRows('family_books', 'deleted', shelf);
  // Books that somebody else has shelved. This phone only hears of them with this answer.
  const theirs = shelf.flatMap(({ id, book_id: bookId }) => (known.has(id) ? [] : bookId));
  return Promise.all(
    books.map(async ({ client_id: clientId, book_id: holderId, isbn, at_home: atHome }) => {
      const logIds = await listReadingLogIdsForBook(clientId);
      const notedIds = await listNotedIds(clientId);
      // The second parameter is 1 if `atHome` is missing, and then any live row counts. Otherwise
      // it is 0, and only a row with an unsent change does.
      const shelved = await db.getFirst(
        `SELECT 1 FROM family_books WHERE book_id = ? AND deleted = 0 AND (dirty > 0 OR ?)`,
        // If the service has said whether the book was at home, it knows better than this phone's
        // shelf row, unless that has a change that is yet to be sent.
        [holderId, Number(atHome === undefined)],
      );
      // With no such row, `atHome` false gives true and `atHome` true gives false. If it is
      // missing, the answer is false only when somebody else's row for this book came along. `??`
      // is needed here, since `||` would also pass over a plain false.
      const shelfWasNew = !shelved && !(atHome ?? theirs.includes(holderId));
      return { holderId, isbn, logIds, notedIds, shelfWasNew };
    }),
  );
}
