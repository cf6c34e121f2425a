/*
 * Builds the demo family's database rows in memory, without writing them. The children come first,
 * since their ages depend on full shelves; then some books leave a large shelf, and everything
 * after that works with what remains. Readings, lists, notes, goals and plans all refer to the
 * same child and book objects, and dates are counted back from `today`. Ids that several tables
 * share are made before the rows, so that the references match.
 */
import { ageMonthsAt, localDateTime } from '@/lib/day';
import { type SqlRow } from '@/platform/sqlite-types';
import { newId } from '@/store/db';

import { AWAY_DAYS, awayReadings, isLent, partWithBooks } from './away';
import { type DemoChild, demoChildren, type SampleBook } from './children';
import { type AbilityLabels, demoPlan, PLAN_DAYS } from './plan';
import { type DemoReading, readingsAlone, readingsTogether } from './readings';
import { type DemoTexts } from './texts';

/**
 * `first` needs at least one book, because each child gets a note about a book on their shelf.
 * `second` may be empty, which leaves a family with one child.
 */
interface DemoSamples {
  first: SampleBook[];
  second: SampleBook[];
  wished: SampleBook[];
}

/** Everything that the demo family owns and did, by table and in the order of writing. */
export function demoFamily(
  { first, second, wished }: DemoSamples,
  texts: DemoTexts,
  labels: AbilityLabels,
  today: Date,
): { rows: Record<string, SqlRow[]>; children: DemoChild[] } {
  // Date carries a day below 1 over into the month before: five days before 2 May is day -3, which
  // is 27 April.
  const dayBefore = (days: number, hour = 0, minute = 0) =>
    new Date(today.getFullYear(), today.getMonth(), today.getDate() - days, hour, minute);
  const ago = (...at: Parameters<typeof dayBefore>) => localDateTime(dayBefore(...at));
  const isWeekend = (days: number) => [0, 6].includes(dayBefore(days).getDay());

  const children = demoChildren(first, second, texts, today);
  // This cuts the last six books off a shelf of 20 or more, in the very array that the caller
  // passed in. It has to run after the ages are set and before anything below counts or picks
  // books, or a book that has left would also stand on the shelf.
  const away = children.flatMap(partWithBooks);
  const lender = away.some(isLent) ? newId() : null;
  const older = children.find((child) => child.older);
  const younger = children.find((child) => !child.older) ?? children[0]!;
  // A book without a listening age counts as 0 and goes to the younger child. The result is one of
  // the objects in `children`, so the lists below can compare it with ===.
  const wisherOf = ({ insight }: SampleBook) =>
    older && (insight?.listen_age?.min ?? 0) >= 6 ? older : younger;

  const longest = Math.max(...children.map(({ books }) => books.length));
  // Takes the children's books in turn: shelves of three and two books give first, second, first,
  // second, first. Past the end of the shorter shelf, flatMap drops the gap.
  const shelf = Array.from({ length: longest }, (_, at) =>
    children.flatMap(({ books }) => books[at] ?? []),
  ).flat();

  // The age is the child's age on the day of the reading, not today's. An unfinished reading gets
  // null instead of 0, and a missing tag stays null instead of becoming a JSON list.
  const logOf = (child: DemoChild, book: SampleBook, reading: Omit<DemoReading, 'book'>) => {
    const readAt = dayBefore(reading.daysAgo, reading.hour, reading.minute);
    return {
      id: newId(),
      book_id: book.id,
      child_id: child.id,
      user_name: texts[reading.reader],
      read_at: localDateTime(readAt),
      duration_min: reading.minutes,
      page_no: reading.page,
      mode: reading.mode,
      finished: reading.finished ? 1 : null,
      reaction: reading.reaction,
      reason_tags: reading.tag && JSON.stringify([reading.tag]),
      age_months: ageMonthsAt(child.birthday, readAt),
    };
  };
  // There is one list of readings for each book in `away`, in the same order, so the index finds
  // the child and the book.
  const awayLogs = awayReadings(away).flatMap((readings, at) =>
    readings.map((reading) => logOf(away[at]!.child, away[at]!.book, reading)),
  );
  // `reading.book` is an index into the shortened shelf, so the pages and the count must come from
  // that same array. The fixed numbers keep the readings the same from one run to the next.
  const childLogs = children.flatMap((child, at) => {
    const { books } = child;
    const pages = books.map((book) => book.pages);
    const readings = child.older
      ? readingsAlone(pages, 20261104 + at)
      : readingsTogether(books.length, at === 0 ? 20260922 : 20261105, isWeekend);
    return readings.map((reading) => logOf(child, books[reading.book]!, reading));
  });

  // At most nine books: six from the shelf, two wishes and one that went back to its lender. Their
  // order here becomes their position in the list.
  const lists = children.map((child) => ({
    id: newId(),
    child,
    books: [
      ...child.books.slice(0, 6),
      ...wished.filter((book) => wisherOf(book) === child).slice(0, 2),
      ...away
        .flatMap((one) => (one.child === child && one.kind === 'returned' ? one.book : []))
        .slice(0, 1),
    ],
  }));

  const rows = {
    children: children.map(({ id, name, birthday, gender }, at) => ({
      id,
      name,
      birthday,
      gender,
      sort_order: at,
    })),
    family_books: [
      ...shelf.map((book, at) => ({
        id: newId(),
        book_id: book.id,
        location_id: null,
        away_reason: null,
        away_at: null,
        created_at: ago(95 + 3 * at, 21),
        deleted: 0,
      })),
      ...away
        .filter(({ kind }) => kind !== 'outside')
        .map((one) => {
          // A returned book keeps the lender as its place and is marked deleted, with 30 days ago
          // as the day it left. A borrowed one has the lender too, but is still there. Each
          // arrived three days before its first reading, so a returned one came 50 + 3 = 53 days
          // ago.
          const { read, left } = AWAY_DAYS[one.kind];
          return {
            id: newId(),
            book_id: one.book.id,
            location_id: isLent(one) ? lender : null,
            away_reason: left === null ? null : one.kind,
            away_at: left === null ? null : ago(left, 18),
            created_at: ago(Math.max(...read) + 3, 19, 30),
            deleted: left === null ? 0 : 1,
          };
        }),
    ],
    wishlist: wished.map((book, at) => ({
      id: newId(),
      book_id: book.id,
      child_id: wisherOf(book).id,
      source: 'detail',
      created_at: ago(5 + 4 * at, 21, 30),
    })),
    book_locations: lender
      ? [{ id: lender, name: texts.lender, kind: 'lender', created_at: ago(60, 10) }]
      : [],
    reading_logs: [...awayLogs, ...childLogs],
    book_lists: lists.map(({ id, child }, at) => {
      // The list suits ages from a year below the child's to two years above, but never below 0:
      // 51 months gives 39 to 75.
      const months = ageMonthsAt(child.birthday, today) ?? 36;
      return {
        id,
        kind: 'family',
        sort_key: at,
        created_at: ago(30 - 10 * at, 21),
        title: (child.older ? texts.winterList : texts.bedtimeList)(child.name),
        age_min_months: Math.max(0, months - 12),
        age_max_months: months + 24,
      };
    }),
    book_list_items: lists.flatMap(({ id, books }) =>
      books.map((book, position) => ({ id: newId(), list_id: id, book_id: book.id, position })),
    ),
    family_notes: children.map((child, at) => ({
      id: newId(),
      book_id: (child.books[2] ?? child.books.at(-1)!).id,
      child_id: child.id,
      user_name: at === 0 ? texts.mom : texts.dad,
      body: child.older ? texts.schoolNote : texts.note,
      created_at: ago(9 + 4 * at, 20, 40),
    })),
    goals: children.map((child) => ({
      id: newId(),
      child_id: child.id,
      focuses: JSON.stringify(child.older ? texts.schoolFocuses : texts.focuses),
      times_per_week: PLAN_DAYS.length,
      minutes_per_session: child.older ? 30 : 15,
    })),
    plans: children.map((child) => ({
      id: newId(),
      child_id: child.id,
      content: JSON.stringify(demoPlan(child, texts, labels)),
      created_at: ago(2, 8),
    })),
  };
  return { rows, children };
}
