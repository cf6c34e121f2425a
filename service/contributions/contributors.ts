import { createHash } from 'node:crypto';

import { type BookContributors, type Contributor } from '@/api/wire/books';

import { type Book, insightIn } from '../books/catalogue';
import { idsOf } from '../books/find-book';
import { type Contribution, counts } from '../books/ledger';
import { type Member } from '../core/callers';
import { type Service } from '../core/service';
import { reachSince } from './reach';

/** Helps that the app names on a book's page. */
const NAMED = new Set(['cover_shared', 'page_evidence', 'content_note', 'isbn_named']);
const DAY_MS = 86_400_000;
/** The catalogue came from elsewhere, where others had read its books first. */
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

/** Somebody in another town was the first, on a day that stays the same. */
function firstElsewhere(service: Service, who: Member, { id }: Book) {
  const [day] = createHash('sha256').update(id).digest();
  const at = new Date(CATALOGUE_SINCE + (day % CATALOGUE_DAYS) * DAY_MS).toISOString().slice(0, 10);
  const reach = reachSince(service, id, who.familyId, at);
  return { who: 'other', name: '', anon: 'opted_out', at, reach } as const;
}

/** When the user last complained of the people on a book's page, who are nobody to them since. */
const lastComplaint = ({ db }: Service, who: Member, ids: string): string =>
  db.get<{ at: string }>(
    `SELECT max(created_at) AS at FROM user_reports
     WHERE user_id = ? AND book_id IN (SELECT value FROM json_each(?))
       AND kind = 'complaint' AND data ->> '$.kind' = 'user'`,
    who.userId,
    ids,
  )?.at ?? '';

/** Who has helped with what is known of a book, named as far as they agree. */
export function contributorsOf(service: Service, who: Member, book: Book): BookContributors {
  const ids = JSON.stringify(idsOf(service, who.familyId, book.id));
  const hiddenUntil = lastComplaint(service, who, ids);
  const all = service.db
    .all<Giver>(
      // Who has closed their account can't withdraw their name any more.
      `SELECT c.*, u.display_name, u.name_public AND u.deactivated_at IS NULL AS name_public
       FROM contributions c LEFT JOIN users u ON u.id = c.user_id
       WHERE c.book_id IN (SELECT value FROM json_each(?))
       ORDER BY c.created_at, c.rowid`,
      ids,
    )
    .filter(counts)
    .map((one) => (one.created_at <= hiddenUntil ? { ...one, name_public: 0 } : one));
  const first = all.find(({ kind }) => kind === 'first_analysis');
  const insight = insightIn(book);
  const helpers = all.filter(({ kind }) => NAMED.has(kind));
  // Photographed covers stay with their family.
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
    // They have agreed to show their nickname, and nothing else.
    helper_faces: [],
    copied: Boolean(insight?.copied),
    mine: helpers
      .filter(({ family_id }) => family_id === who.familyId)
      .map((one) => ({ ...contributor(who, one), kind: one.kind })),
    people_reportable: !!first && isReportable(first),
  };
}
