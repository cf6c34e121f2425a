import { normWork } from './same-work';

/** One word of a query, as every local search box of the app looks for it. */
export interface SearchToken {
  text: string;
  /** Latin-like: found only where a word begins. */
  word: boolean;
  /** A very short word, found only as a whole one. */
  whole: boolean;
}

const MAX_TOKENS = 6;
export const WHOLE_WORD_MAX = 3;

// Chinese and other scripts from here on are written without spaces.
const SPACELESS = /[\u2e80-\uffff]/;
const WORD_SIGN = /[0-9a-z\u00c0-\uffff]/i;

/** Keyboards and catalogues write one text with different quotes, widths and capitals. */
export const plainForm = (text: string): string =>
  text.normalize('NFKC').replace(/[‘’ʼ]/g, "'").replace(/[“”]/g, '"').toLowerCase();

/** They part words, as blanks do: a pasted title may come with them. */
const TITLE_MARKS = /["《》〈〉「」『』]/g;

/** The form in which searches compare texts. */
export const searchForm = (text: string): string =>
  plainForm(text).replace(TITLE_MARKS, ' ').replace(/ {2,}/g, ' ').trim();

/**
 * Whether a text holds what was typed, both in their search form. Of a Chinese title nobody types the marks and
 * blanks, or types others.
 */
export function holds(text: string, typed: string): boolean {
  if (text.includes(typed)) return true;
  if (!SPACELESS.test(typed)) return false;
  const letters = normWork(typed);
  return letters !== '' && text.includes(letters[0]!) && normWork(text).includes(letters);
}

const forms = new Map<string, string>();
/** More than the titles, authors and series of a large library. */
const MOST_FORMS = 30_000;

/** The search form of what a phone's books are called: each key that is typed asks for that of all of them. */
export function formOfName(name: string): string {
  let form = forms.get(name);
  if (form === undefined) {
    form = searchForm(name);
    if (forms.size >= MOST_FORMS) forms.clear();
    forms.set(name, form);
  }
  return form;
}

export function searchTokens(query: string): SearchToken[] {
  const pieces = searchForm(query).split(/\s+/).filter(Boolean).slice(0, MAX_TOKENS);
  return pieces.map((text) => {
    const word = WORD_SIGN.test(text) && !SPACELESS.test(text);
    return { text, word, whole: word && text.length <= WHOLE_WORD_MAX };
  });
}

/** In a text's search form; beyond its ends there is nothing. */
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

/** Queries that are the same search have the same form. */
export const normalizedQuery = (query: string): string =>
  plainForm(query).replace(/\s+/g, ' ').trim();
