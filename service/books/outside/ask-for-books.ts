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
  read: (answer: Record<string, unknown>) => Told<T> | null,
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
