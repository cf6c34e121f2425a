import { type Book } from '@/store/books';

/** What the user has said of the book's title: it names the whole set, or one book of it. */
export type Named = 'set' | 'one';

/** What the code on a set's box says of the book whose page asked. */
export type BoxAnswer =
  /** The set's volumes are sorted out on the book's page. */
  | { kind: 'page'; setIsbn: 'split' | 'volume' }
  /** The book carries the set's number. */
  | { kind: 'boxSet' }
  /** The book keeps its own; `isbn` is empty where there is no box to scan. */
  | { kind: 'own'; isbn: string };

const answerFor = (named: Named, sameNumber: boolean, isbn: string): BoxAnswer => {
  if (named === 'set') return { kind: 'page', setIsbn: sameNumber ? 'split' : 'volume' };
  return sameNumber ? { kind: 'boxSet' } : { kind: 'own', isbn };
};

export const scannedBox = (named: Named, book: Pick<Book, 'isbn'>, code: string): BoxAnswer =>
  answerFor(named, book.isbn === code, code);

/** The user has looked at the backs of the books instead. */
export const toldBox = (named: Named, sameNumber: boolean): BoxAnswer =>
  answerFor(named, sameNumber, '');
