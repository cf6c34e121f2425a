import { bookPreview } from '@/api/books';
import { scopeGuard } from '@/lib/scope';
import { saveSharedBook } from '@/store/catalogue';

import { type LivePage } from '../page/book-page';
import { openBook } from '../page/open-book';

/** Opens a book that the phone may not know yet. */
export async function openEdition(page: LivePage, bookId: string): Promise<void> {
  const guard = scopeGuard();
  const { book } = await guard(bookPreview(bookId));
  const id = await guard(saveSharedBook(book));
  if (page.isOpen()) openBook(id);
}
