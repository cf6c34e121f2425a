/*
 * Registers the routes for contributions, badges and the contributors of a book, and turns rows of
 * the ledger into what the app shows. `reader`, `member` and `adult` decide who may call a route;
 * the handlers then limit their queries to the caller's family or user. Two of the GET routes also
 * write: the list of contributions and the family's badges both go through `awardBadges`, so a
 * badge is given when somebody looks.
 */
import { type ContributionKind } from '@/api/contributions';
import { type BookContributors } from '@/api/wire/books';
import {
  type ContributionDetail,
  type ContributionItem,
  type ContributionsPage,
  type FamilyBadges,
} from '@/api/wire/contributions';

import { getBook } from '../books/catalogue';
import { bookBehind } from '../books/find-book';
import { type Contribution, contributionsOf, counts } from '../books/ledger';
import { correctionItems } from '../books/reports/correction-routes';
import { reportItem } from '../books/reports/reports';
import { theBook } from '../books/shelf';
import { volumeReportItem } from '../books/sets/volume-reports';
import { type Callers } from '../core/callers';
import { missing } from '../core/refusal';
import { type Service } from '../core/service';
import { awardBadges, badgesOf, briefBook, familyBadgesOf } from './badges';
import { contributorsOf } from './contributors';
import { broughtIn, reachSince, sumOf } from './reach';

const PAGE = 30;
const MOST = 100;

/**
 * These conditions are pasted into the SQL text, so they must be constants from this map and never
 * the caller's words. A status that isn't a key here gives an empty list. What was superseded
 * still belongs to the effective ones.
 */
const WANTED = new Map([
  ['', '1'],
  ['pending', `status = 'pending'`],
  ['effective', `status IN ('effective', 'superseded')`],
]);

/**
 * The next page begins behind the `place` of the last item. Places are counted from the oldest item
 * on, so newer ones don't move them.
 */
type Placed = Contribution & { place: number };

/**
 * The helpers refer to each other before their definition, which works because they run only when
 * a request comes, after this function has finished.
 */
export function contributionRoutes({ reader, member, adult }: Callers, service: Service): void {
  const { db } = service;

  reader.get<BookContributors>('/books/:id/contributors', ({ who, param }) =>
    contributorsOf(service, who, theBook(service, who, param('id'))),
  );

  // The book is looked up for the family that contributed, so its own corrections show. `is_first`
  // is passed on for content notes only.
  const toItem = (one: Contribution): ContributionItem => ({
    id: one.id,
    kind: one.kind,
    status: one.status,
    batch_id: one.batch_id,
    book: briefBook(service, one.family_id, one.book_id),
    detail: JSON.parse(one.detail),
    reason: one.reason,
    reach: reachOf(one),
    is_first: one.is_first === 1 && one.kind === 'content_note',
    created_at: one.created_at,
  });
  // Zero for what doesn't count or has no book, and for covers, which stay with their family.
  const reachOf = (one: Contribution) =>
    one.book_id && counts(one) && one.kind !== 'cover_shared'
      ? reachSince(service, one.book_id, one.family_id, one.created_at)
      : 0;

  // Gives badges before it reads them, so that the new ones are in the answer.
  const familyPart = (familyId: string): ContributionsPage['family'] => {
    const { all, books } = awardBadges(service, familyId);
    const byKind: Partial<Record<ContributionKind, number>> = {};
    const members = new Map<string, ContributionsPage['family']['members'][number]>();
    // Two notes and a proposal by one person give 2 and 1 by kind, and `n` 3 for that person.
    // Photos of pages count one by one here, unlike for the badges.
    for (const { kind, user_id, child_id } of all) {
      byKind[kind] = (byKind[kind] ?? 0) + 1;
      const member = members.get(user_id) ?? { user_id, child_id, n: 0 };
      members.set(user_id, { ...member, n: member.n + 1 });
    }
    return {
      reach: sumOf(books),
      counts: byKind as Record<string, number>,
      members: [...members.values()].sort((a, b) => b.n - a.n),
      badges: badgesOf(service, familyId),
    };
  };

  member.get<ContributionsPage>('/me/contributions', ({ who, query }) => {
    // Keeps the number between 1 and 100: 0 becomes 1, and 500 becomes 100.
    const limit = Math.min(MOST, Math.max(1, query.number('limit') ?? PAGE));
    const before = query.number('before') ?? Number.MAX_SAFE_INTEGER;
    const wanted = WANTED.get(query.text('status', 20));
    // Places are numbered before the status is filtered, so an item has the same place in each of
    // the lists. One row more than asked for is read, only to learn whether another page follows.
    const items = wanted
      ? db.all<Placed>(
          `SELECT * FROM (
             SELECT *, ROW_NUMBER() OVER (ORDER BY created_at, rowid) AS place
             FROM contributions WHERE user_id = ? AND family_id = ?
           ) WHERE place < ? AND ${wanted} ORDER BY place DESC LIMIT ?`,
          who.userId,
          who.familyId,
          before,
          limit + 1,
        )
      : [];
    // `mine` covers all that the user has contributed in this family, not only the page that was
    // asked for.
    const own = contributionsOf(service, who.familyId).filter(
      ({ user_id }) => user_id === who.userId,
    );
    const user = db.get<{ name_public: number }>(
      'SELECT name_public FROM users WHERE id = ?',
      who.userId,
    );
    // With seven items and a limit of 3, places 7 to 4 are read and 7 to 5 are sent. `next` is
    // then 5, and the following page begins with 4.
    return {
      items: items.slice(0, limit).map(toItem),
      next: items.length > limit ? String(items[limit - 1].place) : null,
      name_public: user?.name_public === 1,
      family: familyPart(who.familyId),
      mine: {
        pending: own.filter((one) => one.status === 'pending').length,
        reach: sumOf(broughtIn(service, own)),
      },
    };
  });

  member.get<ContributionDetail>('/me/contributions/:id', ({ who, param }) => {
    const one = db.get<Contribution>('SELECT * FROM contributions WHERE id = ?', param('id'));
    // Also true if there is no such row, so `one` exists from here on. A wrong id and somebody
    // else's id get the same answer. Someone who has changed families can't open what they gave in
    // the former one.
    if (one?.user_id !== who.userId || one.family_id !== who.familyId) throw missing();
    const { kind, status, created_at, settled_at } = one;
    const book = one.book_id
      ? getBook(db, bookBehind(service, one.family_id, one.book_id))
      : undefined;
    // For both kinds, `about` is taken as the id of the report.
    const isReport = kind === 'report' || kind === 'content_note';
    // `settled_at` goes into one of two fields, depending on whether the contribution counts. Both
    // are null until it is settled.
    return {
      kind,
      status,
      book: book
        ? { id: book.id, title: book.title, author: book.author, cover_url: book.cover_url }
        : null,
      proposals: kind === 'proposal' ? correctionItems(service, one.batch_id!) : [],
      report: isReport ? reportItem(service, one.about) : null,
      volume_report: kind === 'volume_report' ? volumeReportItem(service, one.about) : null,
      created_at,
      effective_at: counts(one) ? settled_at : null,
      resolved_at: counts(one) ? null : settled_at,
      reach: reachOf(one),
    };
  });

  adult.get<FamilyBadges>('/me/family-badges', ({ who }) => familyBadgesOf(service, who.familyId));

  // Ids that are unknown or belong to another family match no row and are passed over without an
  // error. Sending an id twice changes nothing.
  adult.post<void, { ids: string[] }>('/me/family-badges/seen', ({ who, body }) => {
    for (const id of body.texts('ids'))
      db.run('UPDATE badges SET seen = 1 WHERE family_id = ? AND id = ?', who.familyId, id);
  });
}
