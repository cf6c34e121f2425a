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

/** Drafts that the app is working on. Until this is done, more taps on them do nothing. */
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

/** Says yes to a draft. If the book was only looked up, returns the route of its page to open. */
export const acceptDraft = (draft: ScanDraft, isChild: boolean): Promise<string | null> =>
  once(draft, async () => {
    const { logged, logId, bookId } = await acceptScanDraft(draft);
    const t = currentStrings().capsule;
    // The other parent may already have given the book another name.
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

/** Returns the route of the found book's page, so that the user can look at it before deciding. */
export const peekDraft = (draft: ScanDraft): Promise<string | null> =>
  once(draft, async () => {
    const bookId = await peekScanDraft(draft);
    return bookId && `/book/${bookId}`;
  });

export const rejectDraft = (draft: ScanDraft) => once(draft, () => rejectScanDraft(draft));

export const discardDraft = (draft: ScanDraft) => once(draft, () => removeScanDraft(draft.id));
