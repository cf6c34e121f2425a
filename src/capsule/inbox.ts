import { getDb } from '@/store/db';
import { kvDel, kvDelAll, kvGet, kvSet } from '@/store/kv';

import { changeCapsule, getCapsuleState } from './state';
import { type InboxEntry, type InboxPin } from './types';

/**
 * How many entries the inbox holds, and for how long. Scan drafts that wait for an answer have the
 * same limits.
 */
export const INBOX_MOST = 200;
export const INBOX_LIFE_MS = 30 * 24 * 60 * 60 * 1000;

const FEED = 'inbox_feed_v2:';
const PINS = 'inbox_pins_v1:';
/** Earlier versions kept one feed for all users of the phone. */
const OLD_FEED = 'inbox_feed';

/** Whose inbox is loaded; without an owner it lives in memory only. */
let owner: string | null = null;
let load: Promise<void> | null = null;
/** After a failed load the entries in memory wait to be put on top of the stored ones. */
let waitsForFeed = false;
let resets = 0;

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

function storedList(text: string | null): Record<string, unknown>[] {
  try {
    const list: unknown = JSON.parse(text ?? '[]');
    return Array.isArray(list) ? list.filter(isRecord) : [];
  } catch {
    return [];
  }
}

const isEntry = (value: Record<string, unknown>) =>
  typeof value.title === 'string' &&
  typeof value.at === 'number' &&
  value.at > Date.now() - INBOX_LIFE_MS;

const isPin = (value: Record<string, unknown>) => typeof value.title === 'string';

async function readFeed(of: string): Promise<string | null> {
  const feed = await kvGet(FEED + of);
  if (feed) return feed;
  const db = await getDb();
  return db.withTransaction(async (tx) => {
    const old = await kvGet(OLD_FEED, tx);
    if (!old) return null;
    await kvSet(FEED + of, old, tx);
    await kvDel(OLD_FEED, tx);
    return old;
  });
}

/**
 * Loads the inbox of the signed-in user, and shows all of it at once. If a newer load has begun
 * meanwhile, this one is dropped.
 */
function startLoad(): Promise<void> {
  const isNewest = () => load === started;
  const read = async () => {
    const [user, family] = await Promise.all([kvGet('user_id'), kvGet('active_family_id')]);
    if (!isNewest()) return;
    const readOwner = user && family ? `${user}:${family}` : null;
    const pins = readOwner ? storedList(await kvGet(PINS + readOwner)).filter(isPin) : [];
    if (!isNewest()) return;
    const feed = readOwner ? storedList(await readFeed(readOwner)).filter(isEntry) : [];
    if (!isNewest()) return;

    const { inbox, unseen } = getCapsuleState();
    const gathered = waitsForFeed ? inbox : [];
    owner = readOwner;
    waitsForFeed = false;
    changeCapsule({
      inbox: [...gathered, ...(feed as unknown as InboxEntry[])].slice(0, INBOX_MOST),
      pins: pins as unknown as InboxPin[],
      unseen: gathered.length > 0 ? unseen : 0,
    });
    if (gathered.length > 0) persist();
  };
  const started: Promise<void> = Promise.resolve()
    .then(read)
    .catch((error) => {
      if (!isNewest()) return;
      console.warn('[inbox]', error);
      if (!waitsForFeed) changeCapsule({ inbox: [], pins: [], unseen: 0 });
      owner = null;
      waitsForFeed = true;
      load = null;
    });
  load = started;
  return started;
}

/**
 * Waits until the signed-in user's inbox is loaded. False when the local data was wiped meanwhile:
 * then the caller's change was meant for the former inbox.
 */
async function inboxReady(): Promise<boolean> {
  const before = resets;
  let awaited: Promise<void>;
  do {
    awaited = load ?? startLoad();
    await awaited;
  } while (load && load !== awaited);
  return before === resets;
}

export const loadInboxOnce = (): void => void (load ??= startLoad());

/** To be called after a sign-in and after a change of family. */
export async function reloadInbox(): Promise<void> {
  void startLoad();
  await inboxReady();
}

function persist(): void {
  if (!owner) return;
  kvSet(FEED + owner, JSON.stringify(getCapsuleState().inbox)).catch(() => undefined);
}

export function forgetInbox(): void {
  resets += 1;
  owner = null;
  load = null;
  waitsForFeed = false;
}

export async function keepEntry(
  entry: Omit<InboxEntry, 'id' | 'at'>,
  unread: boolean,
): Promise<void> {
  const at = Date.now();
  const id = `${at.toString(36)}-${Math.random().toString(36).slice(2, 7)}`;
  if (!(await inboxReady())) return;
  const { inbox, unseen } = getCapsuleState();
  changeCapsule({
    inbox: [{ id, at, ...entry }, ...inbox].slice(0, INBOX_MOST),
    unseen: unseen + (unread ? 1 : 0),
  });
  persist();
}

export function clearInbox(): void {
  changeCapsule({ inbox: [], unseen: 0 });
  persist();
}

export function markInboxSeen(): void {
  if (getCapsuleState().unseen > 0) changeCapsule({ unseen: 0 });
}

/** Returns how many entries it has removed. */
export async function dropInboxByRef(refs: string[]): Promise<number> {
  if (refs.length === 0 || !(await inboxReady())) return 0;
  const { inbox, unseen } = getCapsuleState();
  const left = inbox.filter(({ ref }) => !ref || !refs.includes(ref));
  const dropped = inbox.length - left.length;
  if (dropped > 0) {
    changeCapsule({ inbox: left, unseen: Math.min(unseen, left.length) });
    persist();
  }
  return dropped;
}

const IDS = /[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}/g;

/** Puts the new ids of books into the entries, so that a tap still opens the right book. */
export async function renameBooksInInbox(idNow: (bookId: string) => string): Promise<void> {
  if (!(await inboxReady())) return;
  const { inbox } = getCapsuleState();
  const renamed = inbox.map((entry) => {
    const route = entry.route?.replace(IDS, idNow) ?? null;
    const retry = entry.retry && { ...entry.retry, bookId: idNow(entry.retry.bookId) };
    const isSame = route === entry.route && retry?.bookId === entry.retry?.bookId;
    return isSame ? entry : { ...entry, route, retry };
  });
  if (renamed.every((entry, at) => entry === inbox[at])) return;
  changeCapsule({ inbox: renamed });
  persist();
}

export async function inboxHasRef(ref: string): Promise<boolean> {
  await inboxReady();
  return getCapsuleState().inbox.some((entry) => entry.ref === ref);
}

export async function setInboxPins(pins: InboxPin[]): Promise<void> {
  if (!(await inboxReady())) return;
  const text = JSON.stringify(pins);
  if (text === JSON.stringify(getCapsuleState().pins)) return;
  changeCapsule({ pins });
  if (owner) await kvSet(PINS + owner, text).catch(() => undefined);
}

/** When an account is deleted, its inboxes leave the phone, too. Every other wipe keeps them. */
export async function deleteInboxesOf(userId: string): Promise<void> {
  if (owner?.startsWith(`${userId}:`)) owner = null;
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    await kvDelAll(`${FEED}${userId}:`, tx);
    await kvDelAll(`${PINS}${userId}:`, tx);
  });
}
