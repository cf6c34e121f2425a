import { errorText } from '@/api/errors';
import { notify } from '@/capsule';
import { acceptScanDraft } from '@/jobs/accept-draft';
import { peekScanDraft } from '@/jobs/peek-draft';
import { rejectScanDraft } from '@/jobs/reject-draft';
import { removeScanDraft, type ScanDraft } from '@/jobs/scan-drafts';
import { isUnidentified } from '@/lib/book-title';
import { ScopeLeft } from '@/lib/scope';
import { signal, useSignal } from '@/lib/signal';
import { getBook } from '@/store/books';
import { currentStrings } from '@/strings';

/** Drafts that are being settled, on whatever page: a second tap must not settle one twice. */
const busy = signal<ReadonlySet<string>>(new Set());

export const useDraftBusy = (id: string): boolean => useSignal(busy).has(id);

async function once<T>({ id }: ScanDraft, act: () => Promise<T>): Promise<T | null> {
  if (busy.get().has(id)) return null;
  busy.set(new Set([...busy.get(), id]));
  try {
    return await act();
  } catch (error) {
    if (!(error instanceof ScopeLeft)) notify(errorText(error), { tone: 'error' });
    return null;
  } finally {
    busy.set(new Set([...busy.get()].filter((other) => other !== id)));
  }
}

/** Answers the page to open, if the user wants to read about the book. */
export const acceptDraft = (draft: ScanDraft, isChild: boolean): Promise<string | null> =>
  once(draft, async () => {
    const { logged, logId, bookId } = await acceptScanDraft(draft);
    const t = currentStrings().capsule;
    // The other parent may have given it another name first.
    const book = await getBook(bookId).catch(() => null);
    const title = book && !isUnidentified(book) ? book.title : (draft.title ?? '');
    const route = `/book/${bookId}`;
    if (draft.kind === 'lookup') {
      const detail = isChild ? t.draftLookedUpDetailChild : t.draftLookedUpDetail;
      notify(t.draftLookedUp(title), { tone: 'success', detail, route });
      return route;
    }
    notify(logged ? t.draftAcceptedAndLogged(title) : t.draftAccepted(title), {
      tone: 'success',
      detail: logged ? t.draftAcceptedLogged : null,
      route: logged && logId ? `${route}?fillLog=${logId}` : route,
    });
    return null;
  });

/** Answers the page of the book that was found, to look at it before the decision. */
export const peekDraft = (draft: ScanDraft): Promise<string | null> =>
  once(draft, async () => {
    const bookId = await peekScanDraft(draft);
    return bookId && `/book/${bookId}`;
  });

export const rejectDraft = (draft: ScanDraft) => once(draft, () => rejectScanDraft(draft));

export const discardDraft = (draft: ScanDraft) => once(draft, () => removeScanDraft(draft.id));
