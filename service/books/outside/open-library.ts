import { setTimeout as sleep } from 'node:timers/promises';

import { plainText } from '../../core/plain-text';
import { type OpenLibrary } from '../../core/service';
import { cleanIsbn } from '../find-book';
import { getBytes, getJson, inTurn, type Json } from './requests';

const MOST_PICTURE = 10_000_000;
const MOST_AUTHORS = 3;
const MOST_PAGES = 5000;
const MOST_SUBJECTS = 40;
const MOST_EXCERPTS = 3;

/** What Open Library knows of a real book. */
export type RealBook = {
  title: string;
  author: string | null;
  publisher: string | null;
  pubdate: string | null;
  pages: number | null;
  /** Erotica is for adults. Of other books, Open Library doesn't say reliably whom they are for. */
  audience: 'adult' | null;
};
/**
 * What people have written about the work in Open Library. Anybody may write there, so these are
 * hints, not facts.
 */
export type SaidOfWork = { subjects: string[]; excerpts: string[] };
/** `picture` is the number of the book's cover in Open Library. */
export type FoundByIsbn = RealBook & SaidOfWork & { picture: number | null };
export type FoundByWords = Pick<RealBook, 'title' | 'author' | 'publisher' | 'audience'> & {
  isbn: string;
  /** What the work is called, mostly in its first language; `title` is that of the edition found. */
  work: string | null;
};

const recordOf = (value: unknown): Json =>
  typeof value === 'object' && value !== null ? (value as Json) : {};
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
const textsOf = (value: unknown) => listOf(value).flatMap((one) => plainText(one) ?? []);
const namesOf = (value: unknown) => textsOf(listOf(value).map((one) => recordOf(one).name));
const authorsOf = (names: string[]) => plainText(names.slice(0, MOST_AUTHORS).join(', '));

/** Some titles end in " /", which separates title and author on a catalogue card. */
const titleOf = (title: unknown) => plainText(title)?.replace(/ \/$/, '') ?? null;
const yearOf = (date: unknown) => /\b(1[5-9]|20)\d\d\b/.exec(plainText(date) ?? '')?.[0] ?? null;
/** A number, or what a catalogue card says: "31, [1] p." are 32. */
function pagesOf(told: unknown): number | null {
  const [counted = ''] = /^[\divxlc,[\] ]+(?=p(?!\. ?l)|$)/.exec(String(told)) ?? [];
  const pages = (counted.match(/\d+/g) ?? []).reduce((sum, count) => sum + Number(count), 0);
  return pages > 0 && pages <= MOST_PAGES ? pages : null;
}
/** Such as "JUVENILE FICTION / Animals", but not "Juvenile delinquents". */
const FOR_CHILDREN =
  /\b(?:juvenile|children['’]s) (?:fiction|nonfiction|literature|stories|poetry)\b/i;
/**
 * Anybody may file a work under anything, so what is filed under erotica and under children's books, too,
 * counts as a children's book.
 */
function audienceOf(subjects: string[]): RealBook['audience'] {
  const isFiled = (name: RegExp) => subjects.some((subject) => name.test(subject));
  return isFiled(/\berotic/i) && !isFiled(FOR_CHILDREN) ? 'adult' : null;
}
const pictureOf = (cover: unknown) =>
  Number(/\/b\/id\/(\d{1,12})-[SML]\.jpg$/.exec(plainText(recordOf(cover).large) ?? '')?.[1]) ||
  null;

/**
 * What Open Library has under these numbers. The answer is also empty when one of the records is
 * broken, or while its database is out of order.
 */
async function recordsOf(library: OpenLibrary, isbns: string[]): Promise<Json> {
  const keys = isbns.map((isbn) => `ISBN:${isbn}`);
  const answer = await getJson(library, `/api/books?bibkeys=${keys.join()}&format=json&jscmd=data`);
  // An error message is JSON as well. Taken for an answer, it would mean that Open Library knows
  // none of these books.
  if (!Object.keys(answer).every((key) => keys.includes(key))) throw new Error('No answer');
  return answer;
}

const isEmpty = (answer: Json) => Object.keys(answer).length === 0;

/**
 * A book that Open Library surely has, from its own documentation. It is asked for along with the
 * others: an answer that is empty all the same tells nothing about them.
 */
const SURE = '9780140328721';

/**
 * The books with these numbers that Open Library knows. Null when one of the numbers may have
 * spoilt the answer for all; throws when Open Library doesn't answer.
 */
export async function askByIsbn(
  library: OpenLibrary,
  isbns: string[],
): Promise<Map<string, FoundByIsbn> | null> {
  const answer = await recordsOf(library, [...isbns, SURE]).catch(() => null);
  if (!answer || isEmpty(answer)) {
    // Among many books, one probably has a broken record. The caller asks again for half of them.
    if (answer && isbns.length > 1) return null;
    await sleep(library.pause, undefined, { ref: false });
    if (isEmpty(await recordsOf(library, [SURE]))) throw new Error('No answer');
    return null;
  }
  const found = isbns.flatMap((isbn): [string, FoundByIsbn][] => {
    const book = recordOf(answer[`ISBN:${isbn}`]);
    const title = titleOf(book.title);
    if (!title) return [];
    const subjects = namesOf(book.subjects);
    const known = {
      title,
      author: authorsOf(namesOf(book.authors)),
      publisher: namesOf(book.publishers)[0] ?? null,
      pubdate: yearOf(book.publish_date),
      pages: pagesOf(book.number_of_pages) ?? pagesOf(book.pagination),
      audience: audienceOf(subjects),
      subjects: subjects.slice(0, MOST_SUBJECTS),
      excerpts: textsOf(listOf(book.excerpts).map((one) => recordOf(one).text)).slice(
        0,
        MOST_EXCERPTS,
      ),
      picture: pictureOf(book.cover),
    };
    return [[isbn, known]];
  });
  return new Map(found);
}

export const isRealIsbn = (code: string | null): code is string =>
  /^(97[89]\d{10}|\d{9}[\dX])$/.test(code ?? '');

/** The number with 13 digits, if there is one: that is the one in a barcode. */
const isbnIn = (codes: unknown) =>
  textsOf(codes)
    .map(cleanIsbn)
    .filter(isRealIsbn)
    .sort((a, b) => b.length - a.length)[0];

const MOST_FOUND = 20;
const FIELDS =
  'title,author_name,isbn,subject,editions,editions.title,editions.publisher,editions.isbn';

/**
 * Works that hold these words, each as the edition that fits them best. Of several, one in the
 * language `lang` is preferred, such as "zh".
 */
export async function askByWords(
  library: OpenLibrary,
  query: string,
  signal: AbortSignal,
  lang?: string,
): Promise<FoundByWords[]> {
  // Open Library refuses a search for fewer than three characters, and many Chinese words have only
  // two. Quotes around the word count as well.
  const q = [...query].length < 3 ? `"${query}"` : query;
  const asked = new URLSearchParams({ q, fields: FIELDS, limit: String(MOST_FOUND) });
  if (lang) asked.set('lang', lang);
  const { docs } = await getJson(library, `/search.json?${asked}`, signal);
  // A search that finds nothing answers with an empty list. Without a list, something went wrong.
  if (!Array.isArray(docs)) throw new Error('No answer');
  return docs
    .slice(0, MOST_FOUND)
    .map(recordOf)
    .flatMap((work) => {
      const edition = recordOf(listOf(recordOf(work.editions).docs)[0]);
      const isbn = isbnIn(edition.isbn) ?? isbnIn(work.isbn);
      const original = titleOf(work.title);
      const title = titleOf(edition.title) ?? original;
      if (!isbn || !title) return [];
      const author = authorsOf(textsOf(work.author_name));
      const publisher = textsOf(edition.publisher)[0] ?? null;
      const audience = audienceOf(textsOf(work.subject));
      return { isbn, title, author, publisher, audience, work: original };
    });
}

const LONGEST_SEARCH_MS = 10_000;

/** `askByWords` for somebody who waits. Null when Open Library fails or takes too long. */
export function searchInTurn(
  library: OpenLibrary,
  who: string,
  query: string,
  lang?: string,
): Promise<FoundByWords[] | null> {
  const signal = AbortSignal.timeout(LONGEST_SEARCH_MS);
  // The signal can't end a search that still waits for its turn.
  const late = sleep(LONGEST_SEARCH_MS, null, { ref: false });
  const asked = inTurn(library, who, () => askByWords(library, query, signal, lang));
  return Promise.race([asked, late]).catch(() => null);
}

const HOME = 'https://openlibrary.org';
const PICTURES = 'https://covers.openlibrary.org';

export const fetchPicture = (library: OpenLibrary, picture: number): Promise<Buffer | null> => {
  const from = library.url === HOME ? PICTURES : library.url;
  return getBytes(library, `${from}/b/id/${picture}-L.jpg?default=false`, MOST_PICTURE);
};
