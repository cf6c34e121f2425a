import { useState } from 'react';

import { bookPreview } from '@/api/books';
import { nameScannedBook } from '@/api/scanning';
import { Limits } from '@/constants/limits';
import { watchAnalysis } from '@/jobs/analysis-watch';
import { unwatchIdentify, watchIdentify } from '@/jobs/identify-watch';
import { dropScanDraftsForBook } from '@/jobs/scan-drafts';
import { scopeGuard } from '@/lib/scope';
import { getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { syncFresh } from '@/sync';
import { PromptModal } from '@/ui/prompt-modal';

import { type BookPage, useBookPage, useSheet } from '../page/book-page';
import { bookReceipt } from '../page/receipt';

/** Gives a nameless book the title that the user has typed. */
export async function nameBook(page: BookPage, title: string): Promise<void> {
  const { id, onShelf, t } = page;
  const guard = scopeGuard();
  const answer = await guard(nameScannedBook(id, { title, author: null, publisher: null }));
  await guard(syncFresh());
  if (!onShelf) await guard(saveSharedBook((await guard(bookPreview(id))).book));
  await guard(Promise.allSettled([dropScanDraftsForBook(id), unwatchIdentify(id)]));
  // Somebody else has named the book meanwhile. That title stays, and the user is told.
  const named = answer?.reason === 'already' && (await guard(getBook(answer.book_id ?? id)));
  if (named && named.title !== title) {
    const { already_named } = t.serverErrors;
    return bookReceipt(page, already_named, { title: named.title, tone: 'info' });
  }
  // The service isn't going to evaluate the book, so there is nothing to wait for.
  if (answer?.queued === false) return bookReceipt(page, t.titleSaved, { title });
  if (onShelf) await guard(watchIdentify(id, { kind: 'insight', title }));
  else void watchAnalysis(id, title).catch(() => undefined);
  bookReceipt(page, t.manualTitleSaved, { title });
}

export function NamePrompt() {
  const { evaluates, run, t } = useBookPage();
  const { visible, close } = useSheet('name');
  /** Kept for the next try, in case the service can't be reached. */
  const [typed, setTyped] = useState('');
  return (
    <PromptModal
      visible={visible}
      title={t.manualTitlePrompt}
      description={evaluates ? t.manualTitleDesc : t.byHand.titleDesc}
      placeholder={t.manualTitlePlaceholder}
      initialValue={typed}
      maxLength={Limits.bookTitle}
      onCancel={() => close()}
      onSubmit={(text) => {
        close();
        setTyped(text);
        const title = text.trim();
        if (title) run(nameBook, title);
      }}
    />
  );
}
