import { bookPreview } from '@/api/books';
import { scopeGuard } from '@/lib/scope';
import { getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';

import { watchAnalysis } from './analysis-watch';
import { type ScanDraft } from './scan-drafts';

/** The catalogue book that a draft can open, if it has one. */
export function scanDraftBookRow(draft: ScanDraft): string | null {
  if (draft.kind === 'name') return null;
  return draft.kind === 'lookup' ? (draft.sharedBookId ?? null) : draft.bookId;
}

/** Brings a draft's book up to date, to be looked at before the decision. Returns its id on this phone. */
export async function peekScanDraft(draft: ScanDraft): Promise<string | null> {
  const guard = scopeGuard();
  const row = scanDraftBookRow(draft);
  if (!row) return null;
  try {
    const { book, status } = await guard(bookPreview(row));
    const bookId = await guard(saveSharedBook(book));
    if (draft.kind === 'lookup' && status !== 'ready' && book.ai_status === 'pending') {
      void watchAnalysis(bookId, book.title ?? '');
    }
    return bookId;
  } catch (error) {
    if (await guard(getBook(row).catch(() => null))) return row;
    throw error;
  }
}
