import { router } from 'expo-router';

import { type BookPage } from '../page/book-page';

/** Photographs the cover, so that the book that it shows takes this one's place. */
export function scanCover({ id, book, access }: BookPage): void {
  const { isChild, canLog, perms } = access;
  const mode = isChild ? null : canLog ? 'checkin' : perms.inventory ? 'inventory' : null;
  const isbn = book.isbn ? { isbn: book.isbn } : {};
  router.push({
    pathname: '/scan',
    params: mode
      ? { mode, shoot: 'cover', retire: id, purpose: 'identify' }
      : { mode: 'read', shoot: 'cover', ...isbn },
  });
}
