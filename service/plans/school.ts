import { type SchoolCandidate } from '@/api/wire/plans';
import { SHORT_PAGES } from '@/constants/short-book';
import { weekStartDate } from '@/lib/day';
import { shuffleRank } from '@/lib/title-order';

import { insightIn } from '../books/catalogue';
import { type Service } from '../core/service';
import { inLanguages, languageShares } from './languages';
import { ageGap, NEW_DAYS } from './rank';
import { type HomeBook, homeBooks } from './home-books';
import { focusServed } from './focus';
import { isLeftOut, type Reader, readerOf } from './reader';
import { partsBefore, unreadBefore } from './series';

/** The focuses of a child that reads alone. */
const SERIES = '追完一个系列';
const NEW_KINDS = '试试新题材';
const HARDER = '挑战一点难度';
const A_LITTLE = '每天都读一点';

const SERIES_AT_MOST = 2;
/** The points that a book loses for each part of its series that should be read before it. */
const OUT_OF_TURN = 20;

type Why = SchoolCandidate['why'];

interface NextBooksRequest {
  familyId: string;
  childId: string | null;
  /** The books on the child's page, if "Shuffle" shall bring others. */
  skip: string[];
  count: number;
}

/**
 * By child, the books that "Shuffle" has replaced since the page was opened, the latest last. The
 * phone names only those on its page. If only these came last, two pages would take turns for ever.
 */
const replaced = new Map<string, string[]>();

/**
 * Unread books from the shelf for a child that reads alone, the most suitable first. After a
 * "Shuffle", books that were on the page come last.
 */
export function nextBooks(service: Service, request: NextBooksRequest): SchoolCandidate[] {
  const { familyId, childId, count } = request;
  const reader = readerOf(service, familyId, childId);
  const home = homeBooks(service, familyId);
  const read = home.filter(({ book }) => reader.readings.has(book.id));
  const { focuses, lang } = reader.goals;
  const allowed = inLanguages(
    home.filter((book) => !isLeftOut(book, reader)),
    lang,
  );
  const known: Known = {
    reader,
    read: new Map(read.map((one) => [one.book.id, one])),
    genres: new Set(read.flatMap(({ insight }) => insight.genres ?? [])),
    before: partsBefore(allowed),
    week: weekStartDate(new Date(service.now())),
  };
  const unread = allowed
    .filter(({ book: { id } }) => !reader.readings.has(id) && !reader.picks.includes(id))
    .map((book) => judge(book, known))
    .sort((a, b) => b.points - a.points || a.turn - b.turn);
  const judged = inTurn(unread, request);
  const shares = languageShares(judged, count, lang);

  const chosen: typeof judged = [];
  let series = focuses.includes(SERIES) ? -Infinity : 0;
  for (const share of shares) {
    let left = share.sessions;
    for (const next of share.books) {
      if (left === 0) break;
      const isSeries = next.why.code === 'series_next';
      if (chosen.includes(next) || (isSeries && series >= SERIES_AT_MOST)) continue;
      series += Number(isSeries);
      chosen.push(next);
      left -= 1;
    }
  }
  return judged
    .filter((one) => chosen.includes(one))
    .map(({ book, insight, why }) => ({
      book_id: book.id,
      why,
      notes: insight.content_notes ?? [],
    }));
}

/** Puts the books last that "Shuffle" has replaced, those of the latest page behind all others. */
function inTurn(books: Judged[], { familyId, childId, skip }: NextBooksRequest): Judged[] {
  const child = `${familyId} ${childId}`;
  if (skip.length === 0) {
    replaced.delete(child);
    return books;
  }
  const others = new Map(books.map((one) => [one.book.id, one]));
  const take = (ids: string[]) =>
    ids.flatMap((id) => {
      const one = others.get(id) ?? [];
      others.delete(id);
      return one;
    });
  // The first book of the page goes to its end. Otherwise "Shuffle" would change nothing on a page that
  // shows all unread books. But no part of a series comes before an earlier one.
  const page = take([...skip.slice(1), skip[0]!]).sort((a, b) => a.partsFirst - b.partsFirst);
  const last = [...take(replaced.get(child) ?? []), ...page];
  const ids = last.map(({ book }) => book.id);
  replaced.set(child, ids);
  return [...others.values(), ...last];
}

/** What is the same for all books, and would take long to collect for each. */
interface Known {
  reader: Reader;
  read: ReadonlyMap<string, HomeBook>;
  /** The genres of the books that the child has read. */
  genres: ReadonlySet<string>;
  before: ReadonlyMap<string, string[]>;
  /** The first day of this week. */
  week: string;
}

type Judged = ReturnType<typeof judge>;

function judge(home: HomeBook, { reader, read, genres, before, week }: Known) {
  const { book, insight, lang, shelved } = home;
  const { age, lists } = reader;
  const { focuses } = reader.goals;
  const alone = insight.independent_read_age;
  const wants = (focus: string) => focuses.includes(focus);

  const previous = before.get(book.id)?.flatMap((id) => read.get(id) ?? [])[0];
  const genre = genres.size > 0 ? insight.genres?.find((kind) => !genres.has(kind)) : undefined;
  const isHarder = !!alone && age !== null && alone.min > age && alone.min <= age + 1.5;
  const goal = focusServed(home, focuses);
  // The ages of other books are guessed from their pages.
  const isJudged = !!insightIn(book)?.independent_read_age;
  const isShort = wants(A_LITTLE) && !!book.pages && book.pages <= SHORT_PAGES;

  const reasons: [boolean, number, Why][] = [
    [!!previous, wants(SERIES) ? 12 : 4, { code: 'series_next', prev: previous?.book.title }],
    [!!genre && wants(NEW_KINDS), 9, { code: 'new_genre', genre }],
    [isHarder && wants(HARDER), 9, { code: 'challenge' }],
    [!!goal, 7, { code: 'goal', goal }],
    [isShort, 5, { code: 'goal', goal: A_LITTLE }],
    [lists.some(({ places }) => places.flat().includes(book.id)), 3, { code: 'in_list' }],
    [shelved <= NEW_DAYS, 3, { code: 'new_arrival' }],
    [isJudged && age !== null && ageGap(alone, age) === 0, 1, { code: 'fit' }],
  ];
  const holding = reasons.filter(([holds]) => holds);
  const gap = alone ? ageGap(alone, age) : 2 + ageGap(insight.listen_age, age);
  // Books for younger children lose more points. Otherwise a series that the child has grown out of
  // might still be continued.
  const outgrown = alone && age !== null ? Math.max(0, age - alone.max) : 0;
  // How many parts of its series the child should read first.
  const partsFirst = unreadBefore(home, before, reader.readings).length;
  const points =
    holding.reduce((sum, [, worth]) => sum + worth, 0) -
    8 * gap -
    6 * outgrown -
    OUT_OF_TURN * partsFirst;
  // Of books with equal points, others come first each week.
  const turn = shuffleRank(week + book.id, 0);
  const why: Why = holding[0]?.[2] ?? { code: 'unread' };
  return { book, insight, lang, points, partsFirst, turn, why };
}
