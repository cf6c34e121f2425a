import { normAuthor, sameAuthor } from '@/lib/same-work';
import { searchForm } from '@/lib/search-tokens';

import { type OpenLibrary } from '../../core/service';
import { titleKey } from '../title-keys';
import { type FoundByWords, searchInTurn } from './open-library';

/** A book as somebody names it who may be wrong, such as a language model. */
export type Named = { title: string; author: string };
export type Confirmed<T extends Named> = { named: T; found: FoundByWords };

/** A series or the kind of an edition, which some put behind the title. */
const BRACKETED = /[（([【][^）)\]】]*[）)\]】]/g;
/** Characters with a meaning of their own in a search of Open Library. */
const SEARCH_SIGNS = /[-+&|!(){}[\]^"~*?:\\/]+/g;

const withoutBrackets = (title: string) => title.replace(BRACKETED, ' ').trim() || title;
const plainTitle = (title: string | null) => titleKey(searchForm(withoutBrackets(title ?? '')));
const plainAuthor = (author: string | null) => normAuthor(searchForm(author ?? ''));

/** "Robert N. Munsch" is also written "Robert Munsch": the first letter and the last name tell. */
function inShort(author: string): string | null {
  const [first, ...others] = searchForm(author).match(/\p{L}+/gu) ?? [];
  return first && others.length > 0 ? `${first[0]} ${others.at(-1)}` : null;
}

/** Whether this author may be one of those in `by`. */
export const isBy = (author: string, by: string | null): boolean =>
  sameAuthor(plainAuthor(author), plainAuthor(by)) ||
  (by ?? '').split(', ').some((one) => inShort(one) && inShort(one) === inShort(author));

/** The title with one name of the author: initials and further authors are written in many ways. */
function wordsFor({ title, author }: Named): string {
  const [name = ''] = author.split(/[\s,]+/).sort((a, b) => b.length - a.length);
  return `${withoutBrackets(title)} ${name}`.replace(SEARCH_SIGNS, ' ').trim();
}

function isIt({ title, author }: Named, { title: edition, work, author: by }: FoundByWords) {
  const key = plainTitle(title);
  return key !== '' && [edition, work].some((one) => plainTitle(one) === key) && isBy(author, by);
}

/** After so many searches without an answer, Open Library isn't asked for the other titles. */
const MOST_MISSED = 2;

/**
 * The first `most` of these books that Open Library has under the same title and author, each in the
 * language `lang` if there is such an edition. No search begins after the time `late`, by
 * `performance.now()`. Null if no book was found, but not all could be searched for.
 */
export async function confirmTitles<T extends Named>(
  library: OpenLibrary,
  household: string,
  books: T[],
  { lang, most, late }: { lang?: string; most: number; late: number },
): Promise<Confirmed<T>[] | null> {
  const confirmed: Confirmed<T>[] = [];
  let missed = 0;
  for (const named of books) {
    if (confirmed.length >= most) break;
    // Some models name a book several times, also in several languages.
    if (confirmed.some(({ found }) => isIt(named, found))) continue;
    const isOver = missed >= MOST_MISSED || performance.now() > late;
    const answer = isOver ? null : await searchInTurn(library, household, wordsFor(named), lang);
    if (!answer) missed += 1;
    const found = answer?.find((one) => isIt(named, one));
    if (found) confirmed.push({ named, found });
  }
  return confirmed.length > 0 || missed === 0 ? confirmed : null;
}
