import { BARCODES } from '../barcodes';
import { type Doings } from '../hand';

export const books = {
  'scans a book': async ({ app, chance }) => app.resolveScannedIsbn(chance.pick(BARCODES)),
  'takes a book off the shelf': async ({ app, book }) => app.takeOffShelf(book()),
  'gives a book away': async ({ app, book }) => app.markAway(book(), 'given'),
  'has a book back': async ({ app, one }) =>
    app.ensureOnShelf(one('family_books', 'book_id', 'deleted = 1')),

  'makes a set': async ({ app, book, news }) => app.sets.createFamilySet(news(), [book(), book()]),
  'renames a set': async ({ app, one, news }) =>
    app.sets.renameFamilySet(one('family_sets'), news()),
  'dissolves a set': async ({ app, one }) => app.sets.dissolveFamilySet(one('family_sets')),
} satisfies Doings;
