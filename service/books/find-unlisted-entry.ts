import { isbnOf } from '../catalogue/books';
import { unlistedEntries } from '../catalogue/unlisted-entries';
import { type Book } from './catalogue';

/** The app recognises this very text (`jobs/ai-errors.ts`), and shows it in the user's language. */
export const NOT_FOUND = '没查到书目信息，请拍封面或手动录入';

/** The invented book with one of these numbers that only a search outside the catalogue finds. */
export const findUnlistedEntry = ({ isbn, printed_isbn }: Pick<Book, 'isbn' | 'printed_isbn'>) =>
  unlistedEntries.find((entry) => [isbn, printed_isbn].includes(isbnOf(entry)));
