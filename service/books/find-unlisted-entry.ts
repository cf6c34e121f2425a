import { isbnOf } from '../catalogue/books';
import { unlistedEntries } from '../catalogue/unlisted-entries';
import { type Book } from './catalogue';

/** The invented book with one of these numbers that only a search outside the catalogue finds. */
export const findUnlistedEntry = ({ isbn, printed_isbn }: Pick<Book, 'isbn' | 'printed_isbn'>) =>
  unlistedEntries.find((entry) => [isbn, printed_isbn].includes(isbnOf(entry)));
