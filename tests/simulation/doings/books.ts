/*
 * Doings with single books and with sets that a family makes itself. Each one picks its rows from
 * what the phone holds at that moment and passes them to the app's own functions, while the diary
 * hears of readings that need not come any more.
 */
import { BARCODES } from '../barcodes';
import { type Doings } from '../hand';

export const books = {
  'scans a book': async ({ app, chance }) => app.resolveScannedIsbn(chance.pick(BARCODES)),
  'names a book': async ({ app, news, one }) => {
    const scan_isbn = one('books', 'isbn', `title = '${app.PENDING_TITLE}'`);
    await app.adoptBook({ title: news(), source: 'manual', scan_isbn, scan_only: true });
  },
  'finds that a book is another one': async ({ app, home, one }) => {
    const scanned = one('books', 'id', `title = '${app.PENDING_TITLE}'`);
    const known = one('books', 'id', `title <> '${app.PENDING_TITLE}'`);
    // Noted before the app acts: if the app is killed halfway, its promise never settles, and a
    // later note would not be made.
    home.diary.takesBack(scanned);
    await app.shelveBook(known);
    await app.retirePlaceholderBook(scanned, known);
  },
  'takes a book off the shelf': async ({ app, book, home }) => {
    const id = book();
    // Told first here too, for the same reason.
    home.diary.takesBack(id);
    await app.takeOffShelf(id);
  },
  'gives a book away': async ({ app, book }) => app.markAway(book(), 'given'),
  // A deleted shelf row may name a book that has become another one, and that `books` no longer
  // has. Such a book can't come back.
  'has a book back': async ({ app, one }) =>
    app.ensureOnShelf(
      one('family_books', 'book_id', 'deleted = 1 AND book_id IN (SELECT id FROM books)'),
    ),

  'makes a set': async ({ app, book, news }) => app.sets.createFamilySet(news(), [book(), book()]),
  'renames a set': async ({ app, one, news }) =>
    app.sets.renameFamilySet(one('family_sets'), news()),
  'dissolves a set': async ({ app, one }) => app.sets.dissolveFamilySet(one('family_sets')),
} satisfies Doings;
