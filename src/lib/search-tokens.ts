import { plainDigits } from './digits';
import { cleanIsbn } from './isbn';
import { lettersOf } from './same-work';

/** One word of a query, as every local search box of the app looks for it. */
export interface SearchToken {
  text: string;
  /** Of letters or digits, without any Chinese characters: found only where a word begins. */
  word: boolean;
  /** A very short word, found only as a whole one. */
  whole: boolean;
}

const MOST_WORDS = 6;
export const WHOLE_WORD_MAX = 3;

// Characters from here on, such as Chinese ones, are written without spaces between words.
const SPACELESS = /[\u2e80-\uffff]/;
const WORD_SIGN = /[0-9a-z\u00c0-\uffff]/i;

/** Keyboards and catalogues write one text with different quotes, widths and capitals. */
export const plainForm = (text: string): string =>
  text.normalize('NFKC').replace(/[‘’ʼ]/g, "'").replace(/[“”]/g, '"').toLowerCase();

/** Quotes and title marks, which a pasted title may contain. They separate words as spaces do. */
const TITLE_MARKS = /["《》〈〉「」『』]/g;

/** Latin letters that may have an accent, such as é. Many people type them without. */
const ACCENTED = /[\u00df-\u024f\u1e00-\u1eff]/g;

/** What people type who don't have these letters on their keyboard. */
const TYPED_AS: Record<string, string> = { ß: 'ss', œ: 'oe', æ: 'ae', ø: 'o', ł: 'l', đ: 'd' };

const withoutAccent = (letter: string) => TYPED_AS[letter] ?? letter.normalize('NFD').charAt(0);

/** Signs that nobody sees, such as soft hyphens. They come along with texts that are pasted. */
const UNSEEN = /\p{Cf}/gu;

/** Phones end a dictated title with a full stop. */
const MARKS_BEHIND_WORD = /[.,;:!?。、؟،؛।]+(?=\s|$)/g;

/** "Frog & Toad" is also found as "frog and toad". After a Chinese character, "&" is punctuation. */
const AND = /([^\s\u2e80-\uffff] ?)&/g;

/** The form in which searches compare texts. */
export function searchForm(text: string): string {
  const form = plainForm(text)
    .replace(UNSEEN, '')
    .replace(ACCENTED, withoutAccent)
    .replace(AND, '$1 and ')
    .replace(TITLE_MARKS, ' ');
  const words = form.replace(MARKS_BEHIND_WORD, '').trim() || form;
  return words.replace(/ {2,}/g, ' ').trim();
}

/** Bookshops write "ISBN-13: 978…", and people paste all of it. */
const LABEL = /^isbn([-\s]?1[03]\b)?\W*/;

/** The ISBN that somebody searches for, also typed with hyphens or in ten digits. */
export function typedIsbn(query: string): string | null {
  const text = searchForm(plainDigits(query)).replace(LABEL, '');
  const isbn = /^[\dx\s\p{Pd}]+$/u.test(text) ? cleanIsbn(text) : null;
  return isbn && /^97[89]\d{10}$/.test(isbn) ? isbn : null;
}

/** More than the titles, authors, series and ISBNs of a large library. */
const MOST_NAMES = 30_000;

/**
 * Remembers the result for each name. With each letter that is typed into a search, all names of
 * the phone's books are needed again in the same form.
 */
function remembered(of: (name: string) => string): (name: string) => string {
  const known = new Map<string, string>();
  return (name) => {
    let found = known.get(name);
    if (found === undefined) {
      found = of(name);
      if (known.size >= MOST_NAMES) known.clear();
      known.set(name, found);
    }
    return found;
  };
}

export const formOfName = remembered(searchForm);
const lettersOfName = remembered(lettersOf);

/**
 * Whether a text contains what was typed, both in their search form. In Chinese only the characters
 * count, since people leave out a title's marks and spaces, or type others.
 */
export function holds(text: string, typed: string): boolean {
  if (text.includes(typed)) return true;
  if (!SPACELESS.test(typed)) return false;
  const letters = lettersOfName(typed);
  return letters !== '' && text.includes(letters[0]!) && lettersOfName(text).includes(letters);
}

/** The words that a search looks for. */
export const searchWords = (query: string): string[] =>
  (typedIsbn(query) ?? searchForm(query)).split(/\s+/).filter(Boolean).slice(0, MOST_WORDS);

export function searchTokens(query: string): SearchToken[] {
  return searchWords(query).map((text) => {
    const word = WORD_SIGN.test(text) && !SPACELESS.test(text);
    return { text, word, whole: word && text.length <= WHOLE_WORD_MAX };
  });
}

/**
 * Whether a letter or digit stands at this place of a text in search form. Before its beginning and
 * after its end there is none.
 */
function isWordSign(text: string, at: number): boolean {
  const sign = text.charAt(at);
  return (sign >= 'a' && sign <= 'z') || (sign >= '0' && sign <= '9');
}

function matches({ text, word, whole }: SearchToken, field: string): boolean {
  if (!word) return holds(field, text);
  for (let at = field.indexOf(text); at >= 0; at = field.indexOf(text, at + 1)) {
    const end = at + text.length;
    if (!isWordSign(field, at - 1) && !(whole && isWordSign(field, end))) return true;
  }
  return false;
}

/** Whether each token is in one of the record's texts. */
export function matchesTokens(
  tokens: SearchToken[],
  fields: readonly (string | null | undefined)[],
): boolean {
  if (tokens.length === 0) return true;
  const texts = fields.flatMap((field) => (field ? [formOfName(field)] : []));
  return tokens.every((token) => texts.some((text) => matches(token, text)));
}

type Searched = Record<'title' | 'author' | 'series' | 'isbn', string | null>;

/** The same for a book, and for others that are found with it, such as a set's volumes. */
export const matchesBook = (tokens: SearchToken[], ...books: Searched[]): boolean =>
  matchesTokens(
    tokens,
    books.flatMap(({ title, author, series, isbn }) => [title, author, series, isbn]),
  );

/** The same for queries that differ only in quotes, capitals, character widths or extra spaces. */
export const normalizedQuery = (query: string): string =>
  plainForm(query).replace(/\s+/g, ' ').trim();
