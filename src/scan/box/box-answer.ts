import { type Book } from '@/store/books';

/** What the user has said of the book's title: it names the whole set, or one book of it. */
export type Named = 'set' | 'one';

/** What the number on a set's box means for the book from whose page the user has come. */
export type BoxAnswer =
  /**
   * The book is the whole set. Its page then asks how to find the set's volumes or, with `volume`,
   * which one the book's number belongs to.
   */
  | { kind: 'page'; setIsbn: 'split' | 'volume' }
  /** The book carries the set's number. */
  | { kind: 'boxSet' }
  /** The book keeps its own number; `isbn` is the one on the box, empty without a box. */
  | { kind: 'own'; isbn: string };

const answerFor = (named: Named, sameNumber: boolean, isbn: string): BoxAnswer => {
  if (named === 'set') return { kind: 'page', setIsbn: sameNumber ? 'split' : 'volume' };
  return sameNumber ? { kind: 'boxSet' } : { kind: 'own', isbn };
};

export const scannedBox = (named: Named, book: Pick<Book, 'isbn'>, code: string): BoxAnswer =>
  answerFor(named, book.isbn === code, code);

/** There is no box: the user has compared the numbers on the backs of the books. */
export const toldBox = (named: Named, sameNumber: boolean): BoxAnswer =>
  answerFor(named, sameNumber, '');
