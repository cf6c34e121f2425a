import { PENDING_TITLE } from '@/lib/book-title';
import { normAuthor, normWork, sameAuthor } from '@/lib/same-work';

import { getDb } from './db';
import { dismissedMatches, wishOtherEditions } from './wish-editions';
import { listUnshelvedWishes } from './wishlist';

/** A shelf book that looks like the same work as a wished one. */
export interface WishShelfMatch {
  wishBookId: string;
  wishTitle: string;
  wishPublisher: string | null;
  wishCover: string | null;
  shelfBookId: string;
  shelfTitle: string;
  shelfPublisher: string | null;
  shelfCover: string | null;
}

interface WorkKeys {
  title: string;
  author: string | null;
  work: string;
  by: string;
}

// The titles and authors of all known books are compared each time that the wishlist loads. Their
// simplified forms take time to make, so they are kept.
let known = new Map<string, WorkKeys>();

async function catalogueKeys(): Promise<Map<string, WorkKeys>> {
  const db = await getDb();
  const books = await db.getAll<{ id: string; title: string; author: string | null }>(
    `SELECT id, title, author FROM books WHERE title <> ? ORDER BY rowid`,
    [PENDING_TITLE],
  );
  const keys = new Map<string, WorkKeys>();
  for (const { id, title, author } of books) {
    const before = known.get(id);
    keys.set(
      id,
      before?.title === title && before.author === author
        ? before
        : { title, author, work: normWork(title), by: normAuthor(author) },
    );
  }
  return (known = keys);
}

/**
 * Of the candidates, which all have the same title, those by the same author. The name may be
 * written in several ways: each match adds its spelling to those that the other candidates are
 * compared with. So a catalogue book that the family doesn't have can connect two names that are
 * too different by themselves.
 */
function chain(author: string, candidates: [string, string][]): string[] {
  const names = [author];
  const members: string[] = [];
  let rest = candidates;
  let before: number;
  do {
    before = members.length;
    rest = rest.filter(([id, by]) => {
      if (!names.some((name) => sameAuthor(name, by))) return true;
      names.push(by);
      members.push(id);
      return false;
    });
  } while (members.length > before);
  return members;
}

export async function findWishlistShelfMatches(): Promise<Map<string, WishShelfMatch>> {
  const found = new Map<string, WishShelfMatch>();
  const wishes = await listUnshelvedWishes();
  if (wishes.length === 0) return found;
  const [editions, catalogue, dismissed] = await Promise.all([
    wishOtherEditions(),
    catalogueKeys(),
    dismissedMatches(),
  ]);

  const byWork = new Map(wishes.map((wish) => [normWork(wish.title), [] as [string, string][]]));
  for (const [id, { work, by }] of catalogue) if (work && by) byWork.get(work)?.push([id, by]);

  const members = new Map<string, string[]>();
  for (const { id, title, author } of wishes) {
    const by = normAuthor(author);
    if (!by || editions.has(id)) continue;
    const others = (byWork.get(normWork(title)) ?? []).filter(([other]) => other !== id);
    members.set(id, chain(by, others));
  }

  const db = await getDb();
  const shelved = await db.getAll<{
    id: string;
    title: string;
    publisher: string | null;
    cover_url: string | null;
  }>(
    `SELECT b.id, b.title, b.publisher, COALESCE(f.cover_url, b.cover_url) AS cover_url
     FROM family_books f JOIN books b ON b.id = f.book_id
     WHERE f.deleted = 0 AND f.book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify([...members.values()].flat())],
  );
  const shelf = new Map(shelved.map((book) => [book.id, book]));

  for (const wish of wishes) {
    const match = members.get(wish.id)?.find((id) => shelf.has(id) && !dismissed(wish.id, id));
    const book = match && shelf.get(match);
    if (!book) continue;
    found.set(wish.id, {
      wishBookId: wish.id,
      wishTitle: wish.title,
      wishPublisher: wish.publisher,
      wishCover: wish.cover_url,
      shelfBookId: book.id,
      shelfTitle: book.title,
      shelfPublisher: book.publisher,
      shelfCover: book.cover_url,
    });
  }
  return found;
}
