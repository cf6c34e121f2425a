import { createHash } from 'node:crypto';

import { type BookContributors, type Contributor } from '@/api/wire/books';

import { type Book, insightIn } from '../books/catalogue';
import { idsOf } from '../books/find-book';
import { type Contribution, counts } from '../books/ledger';
import { type Member } from '../core/callers';
import { type Service } from '../core/service';
import { reachSince } from './reach';

/** The kinds of contributions that the app names on a book's page. */
const NAMED = new Set(['cover_shared', 'page_evidence', 'content_note', 'isbn_named']);
const DAY_MS = 86_400_000;
/**
 * If a book came with its evaluation, the app says that a family elsewhere has helped with it first.
 * The day of that is one of the `CATALOGUE_DAYS` days that begin with this one.
 */
const CATALOGUE_SINCE = Date.UTC(2025, 2, 1);
const CATALOGUE_DAYS = 240;

type Giver = Contribution & { display_name: string | null; name_public: number };

function contributor(who: Member, giver: Giver): Contributor {
  const { user_id, child_id, display_name: name } = giver;
  if (user_id === who.userId) return { who: 'me', user_id, child_id };
  if (giver.family_id === who.familyId) return { who: 'family', user_id, child_id };
  const isNamed = giver.name_public === 1 && name;
  return isNamed ? { who: 'other', name } : { who: 'other', name: '', anon: 'opted_out' };
}

/**
 * The first helper of a book that came with its evaluation: a family elsewhere, without a name. The
 * day follows from the book's id, so that it is always the same.
 */
function firstElsewhere(service: Service, who: Member, { id }: Book) {
  const [day] = createHash('sha256').update(id).digest();
  const at = new Date(CATALOGUE_SINCE + (day % CATALOGUE_DAYS) * DAY_MS).toISOString().slice(0, 10);
  const reach = reachSince(service, id, who.familyId, at);
  return { who: 'other', name: '', anon: 'opted_out', at, reach } as const;
}

/**
 * When the family last complained about the people who are named on a book's page. Those who had
 * helped by then are shown to this family without their names.
 */
const lastComplaint = ({ db }: Service, who: Member, ids: string): string =>
  db.get<{ at: string }>(
    `SELECT max(created_at) AS at FROM user_reports
     WHERE book_id IN (SELECT value FROM json_each(?)) AND (family_id = ? OR user_id = ?)
       AND kind = 'complaint' AND data ->> '$.kind' = 'user'`,
    ids,
    who.familyId,
    who.userId,
  )?.at ?? '';

/**
 * Who has helped to describe a book, with their names if they agree to that. Anybody may call themselves
 * whatever they like, so a child's device doesn't name people from elsewhere.
 */
export function contributorsOf(service: Service, who: Member, book: Book): BookContributors {
  const ids = JSON.stringify(idsOf(service, who.familyId, book.id));
  const hiddenUntil = lastComplaint(service, who, ids);
  const all = service.db
    .all<Giver>(
      // Somebody who has closed their account can't withdraw their name any more, so it isn't
      // shown.
      `SELECT c.*, u.display_name, u.name_public AND u.deactivated_at IS NULL AS name_public
       FROM contributions c LEFT JOIN users u ON u.id = c.user_id
       WHERE c.book_id IN (SELECT value FROM json_each(?))
       ORDER BY c.created_at, c.rowid`,
      ids,
    )
    .filter(counts)
    .map((one) =>
      who.childId || one.created_at <= hiddenUntil ? { ...one, name_public: 0 } : one,
    );
  const first = all.find(({ kind }) => kind === 'first_analysis');
  const insight = insightIn(book);
  const helpers = all.filter(({ kind }) => NAMED.has(kind));
  // Photographed covers stay with their family, so they don't count as help for others.
  const others = helpers.filter(
    ({ family_id, kind }) => family_id !== who.familyId && kind !== 'cover_shared',
  );
  const isReportable = (one: Giver) => one.family_id !== who.familyId && one.name_public === 1;
  return {
    first_analysis: first
      ? {
          ...contributor(who, first),
          at: first.created_at.slice(0, 10),
          reach: reachSince(service, first.book_id!, first.family_id, first.created_at),
          reportable: isReportable(first),
        }
      : book.ai_status === 'done' && !insight?.about
        ? firstElsewhere(service, who, book)
        : null,
    helpers: new Set(others.map(({ user_id }) => user_id)).size,
    // Helpers have only agreed to show their nickname, not their picture.
    helper_faces: [],
    copied: Boolean(insight?.copied),
    mine: helpers
      .filter(({ family_id }) => family_id === who.familyId)
      .map((one) => ({ ...contributor(who, one), kind: one.kind })),
    people_reportable: !!first && isReportable(first),
  };
}
