import { LIST_PER_WEEK_DEFAULT } from '@/lib/plan-lang';
import { type PlanBook, type PlanContent, type PlanWhy } from '@/store/plans';

import { localTime, type Service } from '../core/service';
import { type HomeBook, homeBooks } from './home-books';
import { languageShares } from './languages';
import { plansOf, type Seen, seenToday } from './past-plans';
import { inReadingOrder, type Ranked, rankBooks, takeBest, withoutDisliked } from './rank';
import { type FollowedList, isKnown, isToReadOn, type Reader, readerOf } from './reader';
import { partsBefore } from './series';

/** The order in which the days of the week get their books, so that free days lie between them. */
const READING_DAYS = [0, 2, 4, 6, 1, 5, 3];
/**
 * The points that a book loses if the user has just seen it in a plan and asks for another one. All
 * others come first, except parts of a series whose turn hasn't come.
 */
const SEEN = 40;
/**
 * It loses fewer points for each day that it came later in the week. So even the smallest shelf, which
 * has no other books, begins with another one.
 */
const SEEN_LATER = 2;
/** More books than this on one day are no plan but a pile. */
const MOST_A_DAY = 3;

export type Planned = Pick<Ranked, 'book' | 'insight' | 'lang'> & { why: PlanWhy };

/**
 * Seven days of books from the family's own shelf, for one child; null without any. First come half-read
 * books, those that the family has picked, and the next ones of the lists that the child follows. The
 * rest of the week goes to books that suit the child's age, languages and goals: those that it hasn't
 * heard, then those that have rested longest. A series is read in order, and its next part gets three
 * evenings, a new book two; after that, or once it was swapped away, a book waits its turn like all
 * others. If the user already sees a plan of today (`shown`), the new one brings others, except for what
 * the family has chosen itself.
 */
export function makePlan(
  service: Service,
  familyId: string,
  childId: string,
  today = localTime(service.now()),
  shown: string | null = null,
): PlanContent | null {
  const reader = readerOf(service, familyId, childId, today);
  const seen = shown && seenToday(plansOf(service.db, familyId, childId), shown, today);
  const chosen = chooseBooks(homeBooks(service, familyId), reader, seen || new Map());
  if (chosen.length === 0) return null;
  const days = spread(chosen).map((books, at) => ({
    day: String(at + 1),
    duration_min: books.length * reader.goals.minutes,
    books: books.map((book) => plannedBook(book, at)),
  }));
  const share = (focus: string) =>
    chosen.filter(({ why }) => why.goal === focus).length / chosen.length;
  const goal = reader.goals.focuses.find((focus) => share(focus) >= 1 / 3);
  return { theme: goal ? { code: 'goal', goal } : { code: 'mixed' }, days };
}

function chooseBooks(home: HomeBook[], reader: Reader, seen: ReadonlyMap<string, Seen>): Planned[] {
  const { goals, picks, readings } = reader;
  const sessions = Math.min(7 * MOST_A_DAY, goals.times);
  const at = new Map(home.map((book) => [book.book.id, book]));
  const begun = home
    .filter((one) => isToReadOn(one, reader))
    .map(({ book }) => book.id)
    .sort((a, b) => readings.get(a)!.days - readings.get(b)!.days)
    .slice(0, sessions);
  const wanted = new Set([...begun, ...picks]);
  let planned: Planned[] = [...wanted].flatMap((id) => {
    const next = at.get(id) ?? nextVolume(id, { at, reader, planned: wanted });
    if (!next) return [];
    wanted.add(next.book.id);
    return [{ ...next, why: { code: picks.includes(id) ? 'must' : 'unfinished' } }];
  });

  const listTimes = goals.listTimes ?? LIST_PER_WEEK_DEFAULT;
  for (let turn = 1; turn <= listTimes && planned.length < sessions; turn++) {
    const next = nextOfLists(planned, { at, reader });
    // Books that the child has heard already leave at least half of the week to others.
    if (!next || (isKnown(next, reader) && turn > sessions / 2)) break;
    planned = [...planned.filter(({ book }) => book.id !== next.book.id), next];
  }

  const open = Math.max(0, sessions - planned.length);
  const ranked = withoutDisliked(rankBooks(home, reader), reader).map((one) => {
    const last = seen.get(one.book.id);
    // If the goals have changed since, nobody has turned down the books that serve the new ones.
    if (!last || last.goal !== one.why.goal) return one;
    return { ...one, points: one.points - SEEN + SEEN_LATER * last.day };
  });
  const shares = languageShares(ranked, open, goals.lang, { planned, times: 7 });
  // The languages take turns, so that none of them has to wait for the end of the week.
  for (let turn = 0; turn < open; turn++) {
    for (const share of shares) {
      if (turn >= share.sessions) continue;
      const next = takeBest(inReadingOrder(share.books, planned, reader), planned, reader);
      if (next) planned.push(next);
    }
  }
  return planned;
}

interface ListSearch {
  at: ReadonlyMap<string, HomeBook>;
  reader: Reader;
  planned: ReadonlySet<string>;
}

/**
 * The next book from a list: the first one at home that the child hasn't read, or else the one read
 * longest ago. A set counts as read once one of its volumes has been read. When its turn comes
 * again, it brings the next volume.
 */
export function nextOfList(
  { id, places }: Reader['lists'][number],
  { at, reader: { readings }, planned }: ListSearch,
): Planned | null {
  const daysSince = (book: string) => readings.get(book)?.days ?? Infinity;
  const longestAgo = <T>(of: T[], days: (one: T) => number) =>
    [...of].sort((a, b) => days(b) - days(a) || 0)[0];
  const open = places.flatMap((books, place) => {
    const free = books.filter((book) => at.has(book) && !planned.has(book));
    const next = longestAgo(free, daysSince);
    return next ? [{ next, n: place + 1, days: Math.min(...books.map(daysSince)) }] : [];
  });
  const found = longestAgo(open, ({ days }) => days);
  return found ? { ...at.get(found.next)!, why: { code: 'list', n: found.n, list_id: id } } : null;
}

/**
 * The next book that the followed lists bring. It is the turn of the list with the fewest books in
 * this week, or else of the one that has brought none for longest. If a book of that list is half
 * read, it comes first. Otherwise a list of chapter books would begin another one each week.
 */
function nextOfLists(
  planned: Planned[],
  { at, reader }: Omit<ListSearch, 'planned'>,
): Planned | undefined {
  const ids = new Set(planned.map(({ book }) => book.id));
  const begun = planned.filter(({ why }) => why.code === 'unfinished').map(({ book }) => book.id);
  const halfRead = new Map(begun.map((id) => [id, at.get(id)!]));
  const inWeek = ({ id }: FollowedList) => planned.filter(({ why }) => why.list_id === id).length;
  const waited = ({ id }: FollowedList) => reader.planned.get(id)?.days ?? Infinity;
  const turns = [...reader.lists].sort(
    (a, b) => inWeek(a) - inWeek(b) || waited(b) - waited(a) || 0,
  );
  for (const list of turns) {
    const next =
      nextOfList(list, { at: halfRead, reader, planned: new Set() }) ??
      nextOfList(list, { at, reader, planned: ids });
    if (next) return next;
  }
}

/** The next volume of a set that was picked as a whole. */
function nextVolume(id: string, search: ListSearch): Planned | null {
  const volumes = [...search.at.values()].filter(
    ({ book, filedIn }) => book.parent_id === id || filedIn === id,
  );
  return nextOfList({ id, places: [volumes.map(({ book }) => book.id)] }, search);
}

/**
 * Spreads the books over the week. A book that comes more than once isn't planned on two days
 * running, if that can be avoided.
 */
function spread(planned: Planned[]): Planned[][] {
  const rest = [...planned];
  const left = new Map<string, number>();
  const countOn = (id: string, by: number) => left.set(id, (left.get(id) ?? 0) + by);
  for (const { book } of planned) countOn(book.id, 1);
  const idsOf = (books: Planned[] = []) => new Set(books.map(({ book }) => book.id));
  const before = partsBefore(planned);
  const placed = new Set<string>();

  const week: Planned[][] = [];
  for (let day = 0; day < 7; day++) {
    const size = planned.filter((_, at) => READING_DAYS[at % 7] === day).length;
    const yesterday = idsOf(week.at(-1));
    const today: Planned[] = [];
    while (today.length < size) {
      const ids = idsOf(today);
      const codes = new Set(today.map(({ why }) => why.code));
      const worth = ({ book: { id }, why }: Planned) => {
        // A book that comes several times must begin early. Otherwise it ends up twice on one day,
        // or on two days running.
        const urgency = left.get(id)! / (7 - day);
        return (
          (urgency >= 1 ? 4 : 0) +
          (urgency > 0.4 ? urgency : 0) -
          (ids.has(id) ? 8 : 0) -
          // A series is read in order, also where a list or a pick brings its parts.
          (before.get(id)?.some((part) => !placed.has(part)) ? 16 : 0) -
          (yesterday.has(id) ? 2 : 0) -
          // The books of a list, or those picked, don't all come on one day.
          (codes.has(why.code) ? 0.5 : 0)
        );
      };
      const next = rest.reduce((best, one) => (worth(one) > worth(best) ? one : best));
      today.push(...rest.splice(rest.indexOf(next), 1));
      countOn(next.book.id, -1);
      placed.add(next.book.id);
    }
    week.push(today);
  }
  return week;
}

/**
 * A book as the plan stores it for the day that is `later` days from today. By then, its last
 * reading is so many days longer ago.
 */
export const plannedBook = ({ book, why }: Planned, later: number): PlanBook => ({
  book_id: book.id,
  title: book.title,
  reason: '',
  why: typeof why.days === 'number' ? { ...why, days: Math.max(0, why.days + later) } : why,
});
