import { askInTime } from '../../core/ask-in-time';
import { type Member } from '../../core/callers';
import { type Question } from '../../core/model';
import { type Service } from '../../core/service';
import { type Confirmed, confirmTitles, type Named } from './confirm-titles';
import { isReachable } from './outside-books';

/**
 * The app waits for two minutes, but many proxies only for one. The last search of Open Library may
 * take ten seconds more, and covers nearly as long.
 */
const LONGEST_MS = 35_000;

type Json = Record<string, unknown>;

/**
 * The entries of a list in the model's answer, as `read` takes them from it. Null if it is no list, or
 * one without a single entry that can be read: that doesn't mean that there are no books.
 */
export function listIn<T>(
  list: unknown,
  most: number,
  read: (entry: Json) => T | null,
): T[] | null {
  if (!Array.isArray(list)) return null;
  const entries = list.slice(0, most).flatMap((entry) => read((entry ?? {}) as Json) ?? []);
  return entries.length > 0 || list.length === 0 ? entries : null;
}

type Told<T> = {
  books: T[];
  /** The language in which the books are wanted, such as "zh". */
  lang?: string;
};

/**
 * The books that the model names and that Open Library has, too: models make up half of what they
 * name. `read` takes them from the answer, and gives null where it holds none of what was asked.
 * Null if the model or Open Library doesn't answer in time.
 */
export async function askForBooks<T extends Named>(
  service: Service,
  who: Member,
  question: Question,
  read: (answer: Json) => Told<T> | null,
  most = Infinity,
): Promise<Confirmed<T>[] | null> {
  const { openLibrary: library } = service;
  if (!library || !isReachable(service)) return null;
  const late = performance.now() + LONGEST_MS;
  const answer = await askInTime(service, who, question, (said) => read(said) !== null, late);
  const told = answer && read(answer);
  if (!told) return null;
  return confirmTitles(library, who.household, told.books, { lang: told.lang, most, late });
}
