import { parseJson } from '@/lib/json';

import { bumpLocalRev, getDb } from './db';
import { kvGet, kvSet } from './kv';

/** An edition of a wished work that stands on the family's shelf. */
export interface WishEdition {
  id: string;
  title: string;
  publisher: string | null;
  cover_url: string | null;
}

export interface WishEditionHint {
  /** The wished book. */
  book_id: string;
  edition: WishEdition;
}

const HINTS = 'wish_other_editions';
const NOT_SAME = 'wish_not_same_';

const pairKey = (wishedId: string, shelfBookId: string) => `${NOT_SAME}${wishedId}_${shelfBookId}`;

/** The user says that these two books are not the same work. */
export const dismissWishlistMatch = (wishedId: string, shelfBookId: string): Promise<void> =>
  kvSet(pairKey(wishedId, shelfBookId), '1');

/** Returns a test for two books: has the user said that they are not the same work? */
export async function dismissedMatches(): Promise<
  (wishedId: string, shelfBookId: string) => boolean
> {
  const db = await getDb();
  const rows = await db.getAll<{ key: string }>(`SELECT key FROM kv WHERE key GLOB '${NOT_SAME}*'`);
  const keys = new Set(rows.map((row) => row.key));
  return (wishedId, shelfBookId) => keys.has(pairKey(wishedId, shelfBookId));
}

/** Stores the editions that the service has found; false when they are the same as before. */
export async function saveWishEditions(hints: WishEditionHint[]): Promise<boolean> {
  const text = JSON.stringify(hints);
  if (text === (await kvGet(HINTS))) return false;
  await kvSet(HINTS, text);
  // Writing to `kv` doesn't make screens load again. The wishlist has to, because it shows these
  // editions.
  bumpLocalRev();
  return true;
}

/** The hints that hold now: the wished book is not on the shelf, its other edition is. */
export async function wishOtherEditions(): Promise<Map<string, WishEdition>> {
  const stored = parseJson(await kvGet(HINTS));
  const hints = (Array.isArray(stored) ? (stored as Partial<WishEditionHint>[]) : []).filter(
    (hint): hint is WishEditionHint => !!hint?.book_id && !!hint.edition?.id,
  );
  const found = new Map<string, WishEdition>();
  if (hints.length === 0) return found;

  const db = await getDb();
  const [rows, dismissed] = await Promise.all([
    db.getAll<{ book_id: string; cover_url: string | null }>(
      `SELECT book_id, cover_url FROM family_books
       WHERE deleted = 0 AND book_id IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(hints.flatMap((hint) => [hint.book_id, hint.edition.id]))],
    ),
    dismissedMatches(),
  ]);
  const shelved = new Map(rows.map((row) => [row.book_id, row.cover_url]));
  for (const { book_id, edition } of hints) {
    const holds =
      !found.has(book_id) &&
      !shelved.has(book_id) &&
      shelved.has(edition.id) &&
      !dismissed(book_id, edition.id);
    const cover_url = shelved.get(edition.id) ?? edition.cover_url;
    if (holds) found.set(book_id, { ...edition, cover_url });
  }
  return found;
}
