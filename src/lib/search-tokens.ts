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
  text
    .replace(/[‘’ʼ′`´׳]/g, "'")
    .normalize('NFKC')
    .replace(/[“”״]/g, '"')
    .toLowerCase();

/** Quotes and title marks, which a pasted title may contain. They separate words as spaces do. */
const TITLE_MARKS = /["《》〈〉「」『』]/g;

/**
 * Latin, Greek and Arabic letters that may have an accent or a hamza, and the Russian ё. Many people
 * type them without. To them, й is a letter of its own.
 */
const ACCENTED =
  /[\u00df-\u024f\u0390\u03ac-\u03b0\u03c2\u03ca-\u03ce\u0451\u0622-\u0626\u0629\u0649\u1e00-\u1fff]/g;

/** What people type in place of letters that their keyboard lacks, or that they take for the same. */
const TYPED_AS: Record<string, string> = {
  ß: 'ss',
  œ: 'oe',
  æ: 'ae',
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ı: 'i',
  ς: 'σ',
  // Arabic ة and ى.
  '\u0629': '\u0647',
  '\u0649': '\u064a',
};

const withoutAccent = (letter: string) => TYPED_AS[letter] ?? letter.normalize('NFD').charAt(0);

/**
 * Signs that nobody sees, such as soft hyphens, come along with texts that are pasted. Most people leave
 * out accents that are signs of their own, the vowel points of Hebrew and Arabic, and three signs of Hindi.
 */
const NOT_TYPED =
  /[\p{Cf}\u0300-\u036f\u0591-\u05bd\u05bf-\u05c7\u0610-\u061a\u064b-\u065f\u0670\u0901\u0902\u093c]/gu;

/** Phones end a dictated title with a full stop. */
const MARKS_BEHIND_WORD = /[.,;:!?。、؟،؛।]+(?=\s|$)/g;

/** "Frog & Toad" is also found as "frog and toad". After a Chinese character, "&" is punctuation. */
const AND = /([^\s\u2e80-\uffff] ?)&/g;

/** The form in which searches compare texts. */
export function searchForm(text: string): string {
  const form = plainForm(text)
    .replace(NOT_TYPED, '')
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

/** The search form of a name, followed by the same without apostrophes: many people leave them out. */
export function nameForm(name: string): string {
  const form = searchForm(name);
  return form.includes("'") ? `${form} ${form.replace(/'/g, '')}` : form;
}

export const formOfName = remembered(nameForm);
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
