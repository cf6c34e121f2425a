import { LIST_PER_WEEK_DEFAULT } from '@/lib/plan-lang';
import { type PlanBook, type PlanContent, type PlanWhy } from '@/store/plans';

import { type Service } from '../core/service';
import { languageShares } from './languages';
import { type Ranked, rankBooks, takeBest } from './rank';
import { type HomeBook, homeBooks, type Reader, readerOf } from './reader';

/** Which days are read on first, so that the free ones lie between. */
const READING_DAYS = [0, 2, 4, 6, 1, 5, 3];
/** More books than this on one day are no plan but a pile. */
const MOST_A_DAY = 3;

export type Planned = Pick<Ranked, 'book' | 'insight' | 'lang'> & { why: PlanWhy };

/** Seven days of books from the family's own shelf, for one child; null without any. */
export function makePlan(service: Service, familyId: string, childId: string): PlanContent | null {
  const reader = readerOf(service, familyId, childId);
  const chosen = chooseBooks(homeBooks(service, familyId), reader);
  if (chosen.length === 0) return null;
  const perDay = READING_DAYS.map((day) =>
    chosen.filter((_, at) => READING_DAYS[at % READING_DAYS.length] === day),
  );
  const days = Array.from({ length: 7 }, (_, at) => {
    const books = perDay[READING_DAYS.indexOf(at)] ?? [];
    return {
      day: String(at + 1),
      duration_min: books.length * reader.goals.minutes,
      books: books.map(plannedBook),
    };
  });
  const goal = reader.goals.focuses.find((focus) => chosen.some(({ why }) => why.goal === focus));
  return { theme: goal ? { code: 'goal', goal } : { code: 'mixed' }, days };
}

function chooseBooks(home: HomeBook[], reader: Reader): Planned[] {
  const { goals, picks, lists } = reader;
  const sessions = Math.min(7 * MOST_A_DAY, goals.times);
  const at = new Map(home.map((book) => [book.book.id, book]));
  const planned: Planned[] = picks.flatMap((id) => {
    const book = at.get(id);
    return book ? [{ ...book, why: { code: 'must' } }] : [];
  });

  const fromLists = Math.min(goals.listTimes ?? LIST_PER_WEEK_DEFAULT, sessions - planned.length);
  for (let turn = 0, left = fromLists; left > 0 && turn < lists.length * fromLists; turn++) {
    const next = nextOfList(lists[turn % lists.length]!, { at, reader, planned });
    if (!next) continue;
    planned.push(next);
    left -= 1;
  }

  const taken = new Set(planned.map(({ book }) => book.id));
  const ranked = rankBooks(home, reader).filter(({ book }) => !taken.has(book.id));
  const open = Math.max(0, sessions - planned.length);
  const free = languageShares(ranked, open, goals.lang, planned);
  const fillers = free.map((share) => fill(share.books, share.sessions));
  // In turn, so that no language waits for the end of the week.
  for (let turn = 0; fillers.some((books) => turn < books.length); turn++) {
    planned.push(...fillers.flatMap((books) => books[turn] ?? []));
  }
  return spread(planned);
}

/** So many of the best; where there are fewer, they come again, but never twice a day. */
function fill(books: Ranked[], sessions: number): Planned[] {
  const chosen: Ranked[] = [];
  while (chosen.length < sessions) {
    const next = takeBest(books, chosen);
    if (!next) break;
    chosen.push(next);
  }
  const length = Math.min(sessions, 7 * chosen.length);
  return Array.from({ length }, (_, at) => chosen[at % chosen.length]!);
}

interface ListSearch {
  at: ReadonlyMap<string, HomeBook>;
  reader: Reader;
  planned: Planned[];
}

/** The first book at home that the child hasn't read, else the one read longest ago. */
export function nextOfList(
  { id, bookIds }: Reader['lists'][number],
  { at, reader: { readings }, planned }: ListSearch,
): Planned | null {
  const pool = bookIds.filter(
    (book) => at.has(book) && !planned.some((other) => other.book.id === book),
  );
  const daysSince = (book: string) => readings.get(book)?.days ?? Infinity;
  const next = [...pool].sort((a, b) => daysSince(b) - daysSince(a) || 0)[0];
  if (!next) return null;
  const why = { code: 'list', n: bookIds.indexOf(next) + 1, list_id: id };
  return { ...at.get(next)!, why };
}

/** A book that comes twice doesn't come twice on one day. */
function spread(planned: Planned[]): Planned[] {
  const result: Planned[] = [];
  const rest = [...planned];
  while (rest.length > 0) {
    const sameDay = result.filter((_, at) => (result.length - at) % READING_DAYS.length === 0);
    const free = rest.findIndex(({ book }) => !sameDay.some((other) => other.book.id === book.id));
    result.push(...rest.splice(Math.max(0, free), 1));
  }
  return result;
}

export const plannedBook = ({ book, why }: Planned): PlanBook => ({
  book_id: book.id,
  title: book.title,
  reason: '',
  why,
});
