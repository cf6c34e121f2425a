import { bookPreview, type SetOfBook } from '@/api/books';
import { scopeGuard } from '@/lib/scope';
import { within } from '@/lib/within';
import { getAwayState } from '@/store/away';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { setIsMine } from '@/store/set-shelving';
import { listSetShelfState, type SetVolumeState } from '@/store/sets';
import { isOnShelf } from '@/store/shelf';

import { isChildDevice } from '../child-device';
import { bookSetRefs, setCatalog } from './set-refs';

/** How long a question may wait for the service. */
export const LOOKUP_MS = 2500;
/** A shorter wait for a book that isn't a volume, since such books rarely belong to any set. */
const LOOSE_LOOKUP_MS = 900;

/** A set that a book may be shelved with, and what the question to the user tells about the set. */
export interface SetAsk {
  setId: string;
  title: string;
  volumeId: string;
  volumeTitle: string;
  total: number;
  heldN: number;
  restN: number;
  cover_url: string | null;
  /** Whether the book is a volume of this set. */
  home: boolean;
  /** The other sets that the question offers. Only the first set has them. */
  more?: SetAsk[];
}

export const askRows = (ask: SetAsk | null): SetAsk[] => (ask ? [ask, ...(ask.more ?? [])] : []);

/** The set that the book is a volume of. */
export const homeSetOf = ({ kind, parent_id }: Book): string | null =>
  kind === 'volume' ? parent_id : null;

/** Whether the volume is on the shelf, filed neither in another set nor on its own. */
export const foldedHere = (volume: SetVolumeState | null | undefined, setId: string): boolean =>
  volume?.state === 'live' && (volume.setId === null || volume.setId === setId);

/** The catalogue's sets that list a book, apart from the one that it is a volume of. */
export async function memberSetsOf(book: Book, ms = LOOKUP_MS): Promise<SetOfBook[]> {
  if (book.kind === 'set' || (await isChildDevice())) return [];
  const sets = await within(
    ms,
    bookSetRefs(book.id).catch(() => []),
    [],
  );
  return sets.filter(
    ({ id, home, total }) => !home && id !== book.parent_id && id !== book.id && total >= 2,
  );
}

/** The set as a book, fetched when this phone lacks it. */
export async function setBody(setId: string): Promise<Book | null> {
  const known = await getBook(setId);
  if (known) return known;
  const guard = scopeGuard();
  const { book } = await guard(bookPreview(setId));
  return getBook(await guard(saveSharedBook(book)));
}

async function homeAsk(
  book: Book,
  setId: string,
): Promise<{ ask: SetAsk; isMine: boolean } | null> {
  const catalog = await within(LOOKUP_MS, setCatalog(setId), []);
  if (catalog.length < 2) return null;
  const set = await setBody(setId);
  if (!set) return null;
  const states = new Map((await listSetShelfState(setId)).map((state) => [state.book.id, state]));
  const heldN = catalog.filter(({ id }) => states.get(id)?.state === 'live').length;
  const others = catalog.filter(({ id }) => id !== book.id);
  return {
    isMine: others.some(({ id }) => foldedHere(states.get(id), setId)) || (await isOnShelf(setId)),
    ask: {
      setId,
      title: set.title,
      volumeId: book.id,
      volumeTitle: book.title,
      total: catalog.length,
      heldN,
      restN: catalog.length - heldN,
      home: true,
      cover_url: set.cover_url ?? catalog[0]?.cover_url ?? null,
    },
  };
}

async function memberAsk(
  book: Book,
  { id, title, total, held, cover_url }: SetOfBook,
): Promise<SetAsk> {
  const here = await within(LOOKUP_MS, setShelfTally(id), null);
  // The service may not know yet what was shelved a moment ago, so the phone counts, too.
  const heldN = Math.max(held, here?.held ?? 0);
  return {
    setId: id,
    title,
    volumeId: book.id,
    volumeTitle: book.title,
    total,
    heldN,
    restN: Math.max(0, total - heldN),
    cover_url,
    home: false,
  };
}

async function buildAsk(book: Book, all: boolean): Promise<SetAsk | null> {
  if (!all && (await getAwayState(book.id))) return null;
  const homeId = homeSetOf(book);
  const [home, sets] = await Promise.all([
    homeId && homeAsk(book, homeId),
    memberSetsOf(book, all || homeId ? LOOKUP_MS : LOOSE_LOOKUP_MS),
  ]);
  if (!all) {
    if (sets.length === 0) return home && !home.isMine && home.ask.restN >= 2 ? home.ask : null;
    const owned = await Promise.all(sets.map(({ id }) => setIsMine(id, book.id, false)));
    // If the family has just one of these sets, the book goes with it without a question.
    if ([home && home.isMine, ...owned].filter(Boolean).length === 1) return null;
  }
  const members = await Promise.all(sets.map((set) => memberAsk(book, set)));
  const rows = [...(home ? [home.ask] : []), ...members];
  for (const { setId } of rows) if (!(await setBody(setId))) return null;
  const [first, ...more] = rows;
  return first ? { ...first, more } : null;
}

/**
 * Which sets a book may be shelved with. Null if there is nothing to ask, or if the sets can't be
 * found out. `all` lists them even if the answer is clear, for a user who wants to change the
 * book's set.
 */
export const loadSetAsk = (book: Book, { all = false } = {}): Promise<SetAsk | null> =>
  buildAsk(book, all).catch(() => null);

/** How much of a set the family has. */
export async function setShelfTally(setId: string): Promise<{ held: number; total: number }> {
  const catalog = await setCatalog(setId).catch(() => []);
  const states = await listSetShelfState(setId);
  return {
    held: states.filter(({ state }) => state === 'live').length,
    total: Math.max(catalog.length, states.length),
  };
}
