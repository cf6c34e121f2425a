import {
  deletePageEvidenceDraft,
  listPageEvidenceDraftCounts,
  type PageEvidenceDraft,
  prunePageEvidenceDrafts,
  savePageEvidenceDraft,
} from '@/store/page-drafts';

import { byBook } from './by-book';

/** How many photographed pages this phone keeps for each book, until the service has them. */
const counts = byBook<number>();
let reading: Promise<void> | null = null;

async function read(): Promise<void> {
  await prunePageEvidenceDrafts().catch(() => undefined);
  for (;;) {
    const before = counts.all();
    const kept = await listPageEvidenceDraftCounts();
    // If pages were kept or sent meanwhile, these counts are out of date, and are read again.
    if (before === counts.all()) return counts.set(kept);
  }
}

function readOnce(): void {
  reading ??= read().catch(() => void (reading = null));
}

/** Stores the pages on this phone; false when that fails, as on a full phone. */
export async function keepPages(draft: Omit<PageEvidenceDraft, 'created_at'>): Promise<boolean> {
  try {
    await savePageEvidenceDraft(draft);
  } catch {
    return false;
  }
  counts.put(draft.bookId, draft.images.length);
  return true;
}

/**
 * Called when the phone can't find a book's kept pages, or fails to load them. The pages of all
 * books are counted again for the next subscriber.
 */
export function forgetPageCount(bookId: string): void {
  reading = null;
  counts.drop(bookId);
}

export async function discardPageEvidenceDraft(bookId: string): Promise<void> {
  counts.drop(bookId);
  await deletePageEvidenceDraft(bookId).catch(() => undefined);
}

export function subscribePageEvidenceDraft(
  bookId: string,
  listener: (pages: number) => void,
): () => void {
  readOnce();
  return counts.follow((all) => listener(all.get(bookId) ?? 0));
}

export function subscribeAllPageEvidenceDrafts(
  listener: (pages: ReadonlyMap<string, number>) => void,
): () => void {
  readOnce();
  return counts.follow(listener);
}
