import { getCachedChildId } from '@/api/access';
import { ApiError, unreachable } from '@/api/errors';
import { post } from '@/api/request';
import { followSession } from '@/api/scope';
import { getServerUrl } from '@/api/server';
import { type CatalogueBook } from '@/api/wire/books';
import { type PulledRow, type SyncRequest, type SyncResponse } from '@/api/wire/sync';
import { reloadInbox } from '@/capsule';
import { currentScopeEpoch } from '@/lib/scope';
import { leaveWithSets, listNewToShelf } from '@/store/away';
import { getDb, type Sql } from '@/store/db';
import { collectDirtyWithPrints, collectPendingBooks, type DirtyBatch } from '@/store/dirty-rows';
import { kvGet, kvSet } from '@/store/kv';
import { forgetLate } from '@/store/late-columns';
import { dropLocationPhotos } from '@/store/location-photos';
import { forgetPush, forgetPushes, namePush } from '@/store/push-names';
import { SYNCED_TABLES, type SyncedTable } from '@/store/schema';
import { sendAgain, settlePushed } from '@/store/sent-rows';
import { currentStrings } from '@/strings';

import { afterPage } from './after-page';
import { keepWords, notesLost } from './changed-notes';
import { keepFormerIds } from './former-ids';
import { findNews } from './page-news';
import { purgeBooks, remapLocalBooks } from './remap-books';
import { applyRemoteBooks } from './remote-books';
import { applyRemoteRows } from './remote-rows';
import { type BookRemap, homeDecorSlots, shelfBatchSlots } from './slots';
import { LAST_SYNCED_AT } from './state';

export const SYNC_CURSOR = 'sync_cursor';
const TOMB_CURSOR = 'tomb_cursor';
const ACTIVE_FAMILY = 'active_family_id';

const MOST_ROWS = 200;
const TIMEOUT_MS = 60_000;

interface PageOptions {
  /** The first download: what the family did before isn't news. */
  historic: boolean;
  /** Whether this is the last exchange of the pass, even if more is left. */
  atCap: boolean;
  /** The scope that the pass began in. */
  epoch: number;
  /** `table:id` of each row that the pass has sent so far. */
  pushedInRound: Set<string>;
}

interface PageResult {
  /** Whether the service has more for this phone. */
  more: boolean;
  /** Whether this phone has more to send. */
  pushMore: boolean;
}

const readNumber = async (key: string) => Number(await kvGet(key)) || 0;

function checkScope(epoch: number): void {
  if (epoch !== currentScopeEpoch()) throw new ApiError(0, 'superseded');
}

async function exchange(body: SyncRequest): Promise<SyncResponse> {
  const answer = await post<SyncResponse | null>('/sync', body, TIMEOUT_MS);
  // An answer without `id_map` comes from somebody else, such as a hotspot with its sign-in page.
  if (!answer?.id_map) throw unreachable(await getServerUrl());
  return answer;
}

const NEWEST = `SELECT MAX(rev) AS rev FROM (${[...SYNCED_TABLES, 'books']
  .map((table) => `SELECT rev FROM ${table}`)
  .join(' UNION ALL ')})`;

/**
 * By a phone's cursor, the service sees whether its own data is an older copy that lacks what the
 * phone knows. But an update that downloads everything anew removes the cursor. So the phone asks
 * once with the newest revision among its rows, and marks what the service lacks to be sent again.
 */
export async function sendWhatIsLost(epoch: number): Promise<void> {
  if (await kvGet(SYNC_CURSOR)) return;
  const db = await getDb();
  const since = (await db.getFirst<{ rev: number | null }>(NEWEST))?.rev;
  if (!since) return;
  const body: SyncRequest = { since, tomb_since: 0, changes: {}, pending_books: [] };
  const { cursor } = await exchange(body);
  await db.withTransaction(async (tx) => {
    checkScope(epoch);
    if (cursor < since) await sendAgain(tx, cursor);
  });
}

/**
 * Gathers what this phone has to send. A push gets an id, which is stored before it goes out. If no
 * answer comes, later pushes name it, so that the service knows what this phone hasn't heard.
 */
async function prepare() {
  const batch = await collectDirtyWithPrints(MOST_ROWS);
  const pendingBooks = await collectPendingBooks();
  const batches = batch.more
    ? []
    : await shelfBatchSlots.pendingShelfBatches.call().catch(() => []);
  const decorVer = await homeDecorSlots.decorVer.call().catch(() => null);
  const body: SyncRequest = {
    since: await readNumber(SYNC_CURSOR),
    tomb_since: await readNumber(TOMB_CURSOR),
    ...(decorVer && { decor_ver: decorVer }),
    changes: batch.changes,
    pending_books: pendingBooks,
    ...(batches.length > 0 && { shelf_batches: batches }),
  };
  if (Object.keys(batch.changes).length > 0 || pendingBooks.length > 0) {
    Object.assign(body, await namePush());
  }
  return { body, batch, batches };
}

/**
 * One exchange with the service: sends what has changed on this phone, and stores what has changed
 * elsewhere. An answer is stored as a whole or not at all.
 */
export async function syncPage(options: PageOptions): Promise<PageResult> {
  const { historic, epoch } = options;
  const { body, batch, batches } = await prepare();
  // What was written in one family must not reach the next.
  checkScope(epoch);
  const answer = await exchange(body);
  checkScope(epoch);
  if (batches.length > 0) {
    await shelfBatchSlots.ackShelfBatches.call(batches).catch(() => undefined);
  }
  if (answer.family_id) await checkFamily(answer.family_id, epoch);

  const isChild = Boolean(await getCachedChildId());
  const news = await findNews(answer, { historic, isChild });
  const db = await getDb();
  const remaps = await db.withExclusiveTransaction((tx) =>
    applyAnswer(tx, { ...options, body, batch, answer, isChild }),
  );
  const tombstones = tombstonesOf(answer).map(({ id }) => id);
  await afterPage({ answer, body, news, remaps, tombstones, historic, isChild, epoch });

  if (answer.cursor < body.since) return { more: true, pushMore: true };
  if (answer.more && !(Number(answer.cursor) > body.since)) {
    console.warn('[sync] 服务端说还有下一页但游标没前进', body.since, answer.cursor);
    return { more: false, pushMore: batch.more };
  }
  return { more: Boolean(answer.more), pushMore: batch.more };
}

/**
 * The service may have moved the user to another family. Then the phone follows, and drops this
 * answer.
 */
async function checkFamily(familyId: string, epoch: number): Promise<void> {
  const active = await kvGet(ACTIVE_FAMILY);
  if (active === familyId) return;
  if (!active) {
    await kvSet(ACTIVE_FAMILY, familyId);
    return reloadInbox();
  }
  await followSession(familyId, epoch);
  throw new ApiError(0, currentStrings().errors.familySwitched);
}

interface Applying extends PageOptions {
  body: SyncRequest;
  batch: DirtyBatch;
  answer: SyncResponse;
  isChild: boolean;
}

async function applyAnswer(tx: Sql, page: Applying): Promise<BookRemap[]> {
  const { answer, batch, body, epoch, pushedInRound } = page;
  const { id_map: ids, changes = {} } = answer;
  checkScope(epoch);
  await tx.exec('PRAGMA busy_timeout = 10000');
  // Takes the write lock before anything is read, so that nothing else is written in between.
  await tx.run(`UPDATE kv SET value = value WHERE key = ?`, [SYNC_CURSOR]);

  if (answer.cursor < body.since) await sendAgain(tx, answer.cursor);
  const lost = page.isChild ? [] : await notesLost(tx, answer);
  await settlePushed(tx, batch, { ...answer.earlier_revs, ...answer.push_revs });
  for (const [table, rows] of Object.entries(batch.changes)) {
    for (const { id } of rows) pushedInRound.add(`${table}:${id}`);
  }
  if (page.isChild && answer.child_perms?.plan === false) {
    await tx.run(`DELETE FROM goals WHERE rev = 0`);
    await tx.run(`DELETE FROM list_follows WHERE rev = 0`);
  }

  const remaps = await adoptBookIds(tx, ids.books);
  await joinDoubles(tx, 'family_books', ids.rows);
  await joinDoubles(tx, 'goals', ids.goals);

  const shelved = (changes.family_books ?? []) as PulledRow[];
  const fresh = shelved.length > 0 ? await listNewToShelf(shelved, tx) : [];
  for (const [table, rows] of Object.entries(changes)) {
    if (!rows?.length) continue;
    if (table === 'books') remaps.push(...(await applyRemoteBooks(tx, rows as CatalogueBook[])));
    else if ((SYNCED_TABLES as readonly string[]).includes(table)) {
      await applyRemoteRows(tx, table as SyncedTable, rows as PulledRow[]);
    }
  }
  if (fresh.length > 0) await leaveWithSets(fresh, [...pushedInRound], tx);
  await keepWords(tx, lost);
  const places = (changes.book_locations ?? []) as PulledRow[];
  const gone = places.filter(({ deleted }) => deleted).map(({ id }) => id);
  if (gone.length > 0) await dropLocationPhotos(tx, gone);
  remaps.push(...(await purgeBooks(tx, tombstonesOf(answer))));
  await keepFormerIds(tx, remaps);
  await keepMarkers(tx, page, body.push_id);
  checkScope(epoch);
  return remaps;
}

const tombstonesOf = ({ changes }: SyncResponse) =>
  (changes?.book_tombstones ?? []).filter(({ id }) => typeof id === 'string' && id);

/** Gives this phone's new books the service's ids, and follows books that have become others. */
async function adoptBookIds(tx: Sql, ids: Record<string, string> = {}): Promise<BookRemap[]> {
  const pairs = Object.entries(ids).map(([from, to]) => ({ from, to }));
  const same = pairs.filter(({ from, to }) => from === to);
  const remaps = pairs.filter(({ from, to }) => from !== to);
  if (same.length > 0) {
    await tx.run(`UPDATE books SET pending = 0 WHERE id IN (SELECT value FROM json_each(?))`, [
      JSON.stringify(same.map(({ from }) => from)),
    ]);
  }
  await remapLocalBooks(tx, remaps);
  return remaps;
}

/**
 * The family already had a row for the same book or child, which takes the place of this phone's.
 * If this phone's row has yet to be sent, it takes the id of the family's row and keeps its revision.
 * So the service can tell what this phone has changed since it sent the row before.
 */
async function joinDoubles(
  tx: Sql,
  table: 'family_books' | 'goals',
  ids: Record<string, string> = {},
): Promise<void> {
  const doubles = Object.entries(ids).filter(([own, familys]) => own !== familys);
  if (doubles.length === 0) return;
  const pairs = `(SELECT value ->> 0 AS own, value ->> 1 AS familys FROM json_each(?))`;
  const values = [JSON.stringify(doubles)];
  await tx.run(`DELETE FROM ${table} WHERE dirty = 0 AND id IN (SELECT own FROM ${pairs})`, values);
  // A shelf row that was deleted without a reason is a scan that the user has taken back. Then the
  // family's book stays, which `applyRemoteRows` sees to.
  const goesOn = table === 'family_books' ? '(deleted = 0 OR away_reason IS NOT NULL)' : 'TRUE';
  const join = `UPDATE OR IGNORE ${table} SET id = familys FROM ${pairs} WHERE id = own`;
  await tx.run(`${join} AND ${goesOn}`, values);
}

async function keepMarkers(tx: Sql, { answer, atCap }: Applying, pushId?: string): Promise<void> {
  await kvSet(SYNC_CURSOR, String(answer.cursor), tx);
  if (typeof answer.tomb_cursor === 'number') {
    await kvSet(TOMB_CURSOR, String(answer.tomb_cursor), tx);
  }
  if (!answer.more || atCap) await kvSet(LAST_SYNCED_AT, new Date().toISOString(), tx);
  if (!answer.more) await forgetLate(tx);
  // Once the phone knows what became of its earlier pushes, it names them no longer. Otherwise, a
  // row that has come from the service since would be compared with what was sent long before.
  if (!answer.more || answer.earlier_revs) await forgetPushes(tx);
  else if (pushId && answer.push_revs) await forgetPush(tx, pushId);
}
