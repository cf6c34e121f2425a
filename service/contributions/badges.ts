/*
 * Works out which badges a family has earned from its contributions, stores them and reads them
 * back for the app. Each call of `awardBadges` calculates the full list afresh and lets the
 * primary key of the table drop what was given before, so no state is kept between calls.
 * `familyBadgesOf` gives badges first and reads the table afterwards; in the other order, a new
 * badge would be missing from the answer. The progress numbers come from the same helpers and
 * limits as the badges, so the two agree.
 */
import { type ContributionKind } from '@/api/contributions';
import { type ContribBadge, type FamilyBadges } from '@/api/wire/contributions';

import { getBook } from '../books/catalogue';
import { bookBehind } from '../books/find-book';
import { type Contribution, contributionsOf, counts } from '../books/ledger';
import { localTime, type Service } from '../core/service';
import { type BookReach, broughtIn, sumOf } from './reach';

/** A badge stays, whatever becomes of the contributions that it was given for. */
export const BADGES_SCHEMA = `
CREATE TABLE IF NOT EXISTS badges (
  family_id TEXT NOT NULL,
  id TEXT NOT NULL,
  key TEXT NOT NULL,
  tier INTEGER,
  date TEXT NOT NULL,
  seen INTEGER NOT NULL,
  book_id TEXT,
  tag TEXT,
  PRIMARY KEY (family_id, id)
) WITHOUT ROWID;
`;

/**
 * Each number is how many it takes to reach that tier: contributions for the kinds in `COUNTED`,
 * families for `c_reach`. The app gets this table too. Taking a number out stops new badges, but
 * rows already stored stay.
 */
const TIERS = {
  c_first: [1, 10, 50, 200, 500, 1000],
  c_covers: [1, 10, 50, 200],
  c_named: [1, 5, 20, 50, 100],
  c_fixes: [1, 10, 50, 100],
  c_pages: [1, 5, 20, 50],
  c_notes: [1, 5, 20, 50],
  c_volumes: [10, 50, 200],
  c_reach: [1, 10, 50, 100, 500, 1000],
};

/**
 * A pair added here has three effects: it gives badges by tier, appears in the `have` counts, and
 * is one more kind that can help towards `c_allround`.
 */
const COUNTED: [keyof typeof TIERS, ContributionKind][] = [
  ['c_first', 'first_analysis'],
  ['c_covers', 'cover_shared'],
  ['c_named', 'isbn_named'],
  ['c_fixes', 'proposal'],
  ['c_pages', 'page_evidence'],
  ['c_notes', 'content_note'],
  ['c_volumes', 'set_listing'],
];

/**
 * Used both for giving `c_guide` and for choosing the book that is near it, so a book is never in
 * both groups.
 */
const GUIDE_FAMILIES = 20;
const ALLROUND_KINDS = 4;
/**
 * The last day still counts. Days are compared as text, which works because year, month and day
 * stand in this order with leading zeros.
 */
const FOUNDERS_UNTIL = '2027-03-31';
const FOUNDING = new Set<ContributionKind>([
  'first_analysis',
  'isbn_named',
  'cover_shared',
  'page_evidence',
  'set_listing',
]);
const SHOWN_BOOKS = 5;

/**
 * Together with the family, `id` decides whether a badge is new. It must come out the same at each
 * calculation, or the badge would be given again.
 */
type Award = {
  id: string;
  key: string;
  tier?: number;
  date: string;
  bookId?: string | null;
  tag?: string;
};

/**
 * The app sorts the badges of one day by their ids, backwards. With zeros before the tier, the
 * highest tier comes first.
 */
const idOf = (key: string, tier: number) => `${key}-${String(tier).padStart(4, '0')}`;

const dayOf = ({ settled_at, created_at }: Contribution) => (settled_at ?? created_at).slice(0, 10);

/** The family's contributions that count, in the order in which they were accepted. */
function done(service: Service, familyId: string): Contribution[] {
  // Compares the whole time, not only the day as `dayOf` does, so that contributions of one day
  // keep their order too.
  const day = (one: Contribution) => one.settled_at ?? one.created_at;
  return contributionsOf(service, familyId)
    .filter(counts)
    .sort((a, b) => (day(a) < day(b) ? -1 : Number(day(a) > day(b))));
}

/** Photos of inside pages count once for each book, all other contributions one by one. */
function ofKind(all: Contribution[], kind: ContributionKind): Contribution[] {
  // For books A, B, A the third photo finds its book at index 0, not 2, and is dropped, which
  // leaves two. Photos without a book would count as one book together. The first of each book
  // stays, so the order by date is kept.
  const own = all.filter((one) => one.kind === kind);
  if (kind !== 'page_evidence') return own;
  return own.filter(({ book_id: id }, at) => own.findIndex(({ book_id }) => book_id === id) === at);
}

/**
 * Takes the first contribution of each kind in `COUNTED`. The fourth of their sorted days is when
 * the goal was reached: kinds begun on days 3, 5, 5 and 9 give day 9. With fewer than four kinds
 * `date` is undefined, and no badge follows.
 */
function allround(all: Contribution[]) {
  const firsts = COUNTED.flatMap(([, kind]) => all.find((one) => one.kind === kind) ?? []);
  const days = firsts.map(dayOf).sort();
  return { have: days.length, need: ALLROUND_KINDS, date: days[ALLROUND_KINDS - 1] };
}

/**
 * Lists what the family qualifies for now, including what it already has. `all` must be sorted by
 * date, because the positions in it decide the dates of the badges.
 */
function earned(service: Service, all: Contribution[], books: BookReach[]): Award[] {
  // Reach isn't tied to one contribution, so those badges bear the day of the calculation. The
  // first insert wins, so later calls don't move that day.
  const today = localTime(service.now()).slice(0, 10);
  const reach = sumOf(books);
  const { date } = allround(all);
  const founding = all.find((one) => FOUNDING.has(one.kind) && dayOf(one) <= FOUNDERS_UNTIL);
  // The contribution's id is part of the badge's id, so a family can have several badges with the
  // same key.
  const each = (key: string, of: Contribution[]) =>
    of.map((one): Award => {
      const { tag } = JSON.parse(one.detail) as { tag?: string };
      return { id: `${key}:${one.id}`, key, date: dayOf(one), bookId: one.book_id, tag };
    });
  return [
    ...COUNTED.flatMap(([key, kind]) => {
      // With 12 contributions, tiers 1 and 10 of `c_first` are reached. They are dated by `own[0]`
      // and `own[9]`, the contributions that completed them.
      const own = ofKind(all, kind);
      return TIERS[key]
        .filter((tier) => tier <= own.length)
        .map((tier): Award => ({ id: idOf(key, tier), key, tier, date: dayOf(own[tier - 1]) }));
    }),
    ...TIERS.c_reach
      .filter((tier) => tier <= reach)
      .map((tier): Award => ({ id: idOf('c_reach', tier), key: 'c_reach', tier, date: today })),
    ...each(
      'c_safety',
      ofKind(all, 'content_note').filter(({ is_first }) => is_first),
    ),
    ...books
      .filter(({ families }) => families >= GUIDE_FAMILIES)
      .map(({ bookId }): Award => ({
        id: `c_guide:${bookId}`,
        key: 'c_guide',
        date: today,
        bookId,
      })),
    ...each('c_idea', ofKind(all, 'app_feedback')),
    ...(date ? [{ id: 'c_allround', key: 'c_allround', date }] : []),
    ...(founding ? [{ id: 'c_founder', key: 'c_founder', date: dayOf(founding) }] : []),
  ];
}

/**
 * Gives the family the badges that it has earned by now. Returns the contributions that count, and
 * the books that other families can use thanks to them.
 */
export function awardBadges(service: Service, familyId: string, seen = false) {
  const all = done(service, familyId);
  const books = broughtIn(service, all);
  // `seen` only matters for badges that are new in this call.
  for (const { id, key, tier, date, bookId, tag } of earned(service, all, books)) {
    // A row that exists is left as it is, with its first date and its `seen` mark. SQLite also
    // skips a row here without an error if a NOT NULL column would get null.
    service.db.run(
      `INSERT OR IGNORE INTO badges (family_id, id, key, tier, date, seen, book_id, tag)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
      familyId,
      id,
      key,
      tier ?? null,
      date,
      seen ? 1 : 0,
      bookId ?? null,
      tag ?? null,
    );
  }
  return { all, books };
}

type Row = {
  id: string;
  key: string;
  tier: number | null;
  date: string;
  seen: number;
  book_id: string | null;
  tag: string | null;
};

/** The book as this family has it now, perhaps with the family's own corrections. */
export function briefBook(service: Service, familyId: string, bookId: string | null) {
  // Without an id, or if no book is found, the result is null, so callers need to cope with that.
  const book = bookId ? getBook(service.db, bookBehind(service, familyId, bookId)) : undefined;
  return book ? { id: book.id, title: book.title, cover_url: book.cover_url } : null;
}

export const badgesOf = (service: Service, familyId: string): ContribBadge[] =>
  service.db
    .all<Row>('SELECT * FROM badges WHERE family_id = ? ORDER BY date, id', familyId)
    .map(({ id, key, tier, date, seen, book_id, tag }) => ({
      id,
      key,
      tier,
      date,
      seen: seen === 1,
      book: briefBook(service, familyId, book_id),
      detail: tag ? { tag } : null,
    }));

export function familyBadgesOf(service: Service, familyId: string): FamilyBadges {
  const { all, books } = awardBadges(service, familyId);
  // `broughtIn` puts the most used book first, so the first one below the limit is the nearest to
  // it: of 35, 12 and 3 families, it is the one with 12.
  const next = books.find(({ families }) => families > 0 && families < GUIDE_FAMILIES);
  const { have, need } = allround(all);
  const today = localTime(service.now()).slice(0, 10);
  return {
    badges: badgesOf(service, familyId),
    have: {
      ...Object.fromEntries(COUNTED.map(([key, kind]) => [key, ofKind(all, kind).length])),
      c_reach: sumOf(books),
    },
    tiers: TIERS,
    guide_near: next
      ? {
          have: next.families,
          need: GUIDE_FAMILIES,
          book: briefBook(service, familyId, next.bookId),
        }
      : null,
    allround: { have: Math.min(have, need), need },
    founder_window: { open: today <= FOUNDERS_UNTIL, end: FOUNDERS_UNTIL },
    top: books
      .filter(({ families }) => families > 0)
      .slice(0, SHOWN_BOOKS)
      .flatMap(({ bookId, families }) => {
        // Books that aren't found drop out after the cut to five, so the list can be shorter
        // although more books follow.
        const book = briefBook(service, familyId, bookId);
        return book ? [{ book, n: families }] : [];
      }),
  };
}
