import { type Palette } from '@/constants/palette';
import { isUnidentified } from '@/lib/book-title';
import { type UiStrings } from '@/strings';

import { type ShelfEntry } from '../facts/fold';

interface StatusMeta {
  text: string;
  color: string;
}

/** Whether the book has no name yet or is being evaluated. A missing cover then shows stripes. */
export const isPending = (book: ShelfEntry): boolean =>
  isUnidentified(book) || book.ai_status === 'pending';

/** The most important fact about a book; it may be empty where the service evaluates no books. */
export function bookStatusMeta(
  book: ShelfEntry,
  { home }: UiStrings,
  c: Palette,
  evaluates: boolean,
): StatusMeta {
  const working = book.ai_status === 'pending';
  const faint = (text: string) => ({ text, color: c.ink3 });
  const busy = (text: string) => ({ text, color: c.accentText });
  const alarming = (text: string) => ({ text, color: c.danger });

  if (book.listen_age) return faint(home.listenShort(book.listen_age.min, book.listen_age.max));
  if (isUnidentified(book)) return working ? busy(home.identifying) : alarming(home.unidentified);
  if (working) return busy(home.analyzingShort);
  if (book.ai_error) return alarming(home.failedShort);
  if (book.has_insight) return faint(home.analyzedShort);
  if (book.audience === 'restricted') return faint(home.restrictedShort);
  if (book.audience === 'adult') return faint(home.adultShort);
  return faint(evaluates ? home.notAnalyzedShort : '');
}

/** The numbers for the line below a set. */
export interface SetCounts {
  /** The books that the shelf shows in this set. */
  volumes: readonly ShelfEntry[];
  /** How many books of the set the family has, also those that it has put into other sets. */
  ownedCount: number;
  catalogTotal: number;
  readIds: ReadonlySet<string>;
}

export function setCountLine(
  { volumes, ownedCount: owned, catalogTotal, readIds }: SetCounts,
  { home, familySet }: UiStrings,
): string {
  if (owned === 0) return home.setMetaEmpty;
  if (catalogTotal > owned) return home.setMetaOwned(owned, catalogTotal);
  if (volumes.length < owned) return familySet.joinMeta(owned);
  return home.setMeta(volumes.filter(({ id }) => readIds.has(id)).length, owned);
}

/**
 * The cover to show. A set of the catalogue without one borrows that of its first book. The
 * family's own sets already have theirs from `foldShelf`.
 */
export const coverOf = (book: ShelfEntry, volumes: readonly ShelfEntry[]): string | null =>
  book.cover_url ?? (book.kind === 'set' && !book.card ? (volumes[0]?.cover_url ?? null) : null);
