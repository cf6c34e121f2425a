import { type VolumeName } from '@/api/wire/sets';
import { type TextLanguage } from '@/constants/text-languages';
import { normWork } from '@/lib/same-work';

import { idOf, isbnOf } from '../../catalogue/books';
import { type Entry } from '../../catalogue/entry';
import { type Book, isNameless } from '../catalogue';
import { EVERY_ENTRY } from '../offered';

/** What is printed on a book or its box: read off photos, or known of an invented book. */
export type Print = {
  title: string | null;
  author: string | null;
  publisher: string | null;
  translator: string | null;
  isbn: string | null;
  pubdate: string | null;
  price: string | null;
  pages: number | null;
  /** The imprint that made it. */
  producer: string | null;
  /** The language of the text. */
  language: TextLanguage | null;
  volumes: VolumeName[];
};

/** People write less than is printed: "Tiny weather" for "The Tiny Weather Library". */
export function titlesFit(one: string, other: string): boolean {
  const [a, b] = [normWork(one), normWork(other)];
  return a !== '' && b !== '' && (a.includes(b) || b.includes(a));
}

/**
 * Finds the invented book that `book` is, which tells what is printed inside. `seen` is the key of
 * the invented book whose cover a photo seems to show. Many covers look alike, so `seen` doesn't
 * count if `book` has another title, unless somebody will be asked (`isAsked`).
 */
export const entryOf = (book: Book, seen: string | null, isAsked = false): Entry | undefined =>
  EVERY_ENTRY.find((one) => idOf(one.key) === book.id) ??
  EVERY_ENTRY.find((one) => [book.isbn, book.printed_isbn].includes(isbnOf(one))) ??
  EVERY_ENTRY.find(
    ({ key, title }) =>
      key === seen && (isAsked || isNameless(book) || titlesFit(title, book.title)),
  );

const setKeyOf = ({ key, kind, set }: Entry) => (kind === 'set' ? key : set?.[0]);

/** The titles that the box of a set lists. */
export function volumesIn(entry: Entry): VolumeName[] {
  const setKey = setKeyOf(entry);
  return EVERY_ENTRY.flatMap(({ title, set: place }) =>
    setKey && place?.[0] === setKey ? { no: place[1], title } : [],
  );
}

export function printOf(entry: Entry): Print {
  const { title, author, publisher, translator = null, pages, price, published: pubdate } = entry;
  const volumes = volumesIn(entry);
  const isbn = isbnOf(entry);
  const printed = { title, author, publisher, translator, isbn, pubdate, price, pages, volumes };
  return { ...printed, producer: null, language: null };
}

/** What is printed on the box that the book comes in. */
export const boxPrintOf = (entry: Entry): Print =>
  printOf(EVERY_ENTRY.find(({ key }) => key === setKeyOf(entry)) ?? entry);
