import { router } from 'expo-router';

import { type BookPage } from '../page/book-page';

/**
 * Opens the camera for a photo of the cover. For an adult who may log readings or change the shelf,
 * the book that is found then replaces this nameless one.
 */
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
