import { type Palette } from '@/constants/palette';
import { isUnidentified } from '@/lib/book-title';
import { type UiStrings } from '@/strings';

import { type ShelfEntry } from '../facts/fold';

export interface StatusMeta {
  text: string;
  color: string;
}

/** Its cover is still being looked for. */
export const isPending = (book: ShelfEntry): boolean =>
  isUnidentified(book) || book.ai_status === 'pending';

/** The one thing to know of a book; nothing, where nobody evaluates any. */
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

/** What a set's line counts. */
export interface SetCounts {
  /** Its books here. */
  volumes: readonly ShelfEntry[];
  /** How many the family has, wherever it files them. */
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

/** A set without a cover borrows that of its first book; the family's own sets have chosen one. */
export const coverOf = (book: ShelfEntry, volumes: readonly ShelfEntry[]): string | null =>
  book.cover_url ?? (book.kind === 'set' && !book.card ? (volumes[0]?.cover_url ?? null) : null);
