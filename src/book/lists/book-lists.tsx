/*
 * Connects the page's 'lists' sheet to AddToListSheet, handing over the id and title of the page's
 * book.
 */
import { useBookPage, useSheet } from '../page/book-page';
import { AddToListSheet } from './add-to-list-sheet';

export function BookLists() {
  const { id, book } = useBookPage();
  const { visible, close } = useSheet('lists');
  return (
    <AddToListSheet visible={visible} bookId={id} bookTitle={book.title} onClose={() => close()} />
  );
}
