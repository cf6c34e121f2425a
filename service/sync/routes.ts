import {
  type BuiltinCopy,
  NOTHING_NEW,
  type ShelfBatch,
  type SyncRequest,
  type SyncResponse,
} from '@/api/wire/sync';

import { bookBehind } from '../books/find-book';
import { joinNewDoubles } from '../books/same-book/known-twice';
import { offersInvented, triesInvented } from '../books/offered';
import { hangCovers } from '../books/photos/keep-cover';
import { searchesVolumes } from '../books/sets/search-volumes';
import { type Callers, isManager, type Member } from '../core/callers';
import { type FieldsOf } from '../core/fields';
import { addNews, newsFor } from '../core/news';
import { knownUpTo } from '../core/rows';
import { localTime, newId, type Service } from '../core/service';
import { childPerms } from '../family/rights';
import { familySnapshot, invitesFor } from '../family/snapshot';
import { bulletins } from './broadcasts';
import { noteChildChanges } from './child-notices';
import { leaveGonePlaces } from './gone-places';
import { leaveGoneSets } from './gone-sets';
import { homeDecor } from './home-decor';
import { bringBooksAgain, pullChanges, pullTombstones } from './pull';
import { type Pushed, unheardPushes } from './pushes';
import { takePush } from './take-push';

export function syncRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  member.post<SyncResponse, SyncRequest>('/sync', ({ who, body, lang }) =>
    db.transaction(() => {
      const asked = Number(body.raw('since')) || 0;
      const since = asked === NOTHING_NEW ? asked : knownUpTo(db, asked);
      const unheard = unheardPushes(service, who, body);
      const pushed = takePush(service, who, body, unheard);
      // Rows that the phone itself has sent needn't go back to it. But if it downloads everything
      // anew, it may not have those of earlier pushes any more.
      const earlier = since ? unheard.named.values() : [];
      const held = new Set([...Object.values(pushed.push_revs), ...earlier]);
      leaveGonePlaces(service, who.familyId, since);
      leaveGoneSets(service, who.familyId, since);
      joinNewDoubles(service, who.familyId, since);
      hangCovers(service, who.familyId);
      if (who.childId) {
        noteChildChanges(service, who.familyId, who.childId, pushed);
        const batches = body.records('shelf_batches', 20);
        takeShelfBatches(service, who.familyId, who.childId, batches);
      }
      // The phone's cursor shows that a backup of the service was restored. The phone has to send
      // what was lost before it gets anything new.
      const isBehind = since < asked;
      if (isBehind) bringBooksAgain(service, who.familyId, since);
      const from = isBehind ? NOTHING_NEW : since;
      const { changes, more, cursor } = pullChanges(service, { who, lang, held }, from, pushed);
      const tombSince = Number(body.raw('tomb_since')) || 0;
      const known = knownUpTo(db, tombSince);
      const { tomb_cursor, book_tombstones } = pullTombstones(service, who.familyId, known);
      return {
        cursor: isBehind ? since : cursor,
        more,
        tomb_cursor,
        family_id: who.familyId,
        family: familySnapshot(service, who),
        changes: { ...changes, ...(book_tombstones.length && { book_tombstones }) },
        id_map: {
          books: presentIds(service, who, pushed, from, cursor),
          rows: { ...unheard.ids.rows, ...pushed.id_map.rows },
          goals: { ...unheard.ids.goals, ...pushed.id_map.goals },
        },
        push_revs: pushed.push_revs,
        earlier_revs: Object.fromEntries(unheard.all),
        ambiguous_books: pushed.ambiguous_books,
        ...homeDecor(service, body.text('decor_ver')),
        builtin_copy: builtinCopy(service, who.familyId),
        ...(who.childId ? forChild(service, who, who.childId) : forGrownUp(service, who)),
      };
    }),
  );
}

/**
 * Tells phones what this service can't do for real books, for example because it has no language
 * model. They don't offer it then, except for invented books, of which the service knows everything.
 */
function builtinCopy(service: Service, familyId: string): BuiltinCopy {
  const { model, openLibrary } = service;
  const off = { enabled: false };
  return {
    ...(!searchesVolumes(service) && { volume_search: off }),
    // Without Open Library, only invented books are found outside the catalogue.
    ...(!openLibrary && !offersInvented(service) && { outside_search: off }),
    ...(!model && { evaluation: off }),
    ...(!model?.sees && { photo_reading: off }),
    ...(triesInvented(service, familyId) && { invented_books: { enabled: true } }),
  };
}

/**
 * The present ids of the phone's new books, and of those that have become others since its cursor.
 */
function presentIds(
  service: Service,
  { familyId }: Member,
  { id_map }: Pushed,
  since: number,
  cursor: number,
): Record<string, string> {
  const renamed = service.db.all<{ client_id: string; book_id: string }>(
    'SELECT client_id, book_id FROM book_aliases WHERE family_id = ? AND rev > ? AND rev <= ?',
    ...[familyId, since, cursor],
  );
  return Object.fromEntries([
    ...renamed.map(({ client_id, book_id }) => [client_id, book_id]),
    ...Object.entries(id_map.books).map(([id, known]) => [
      id,
      bookBehind(service, familyId, known),
    ]),
  ]);
}

function forChild(service: Service, who: Member, childId: string): Partial<SyncResponse> {
  const child_perms = childPerms(service, who.familyId, childId);
  return { child_id: childId, child_perms, perms: { inventory: child_perms.inventory } };
}

function forGrownUp(service: Service, who: Member): Partial<SyncResponse> {
  const family = { family: who.familyId };
  const mine = { ...family, user: who.userId };
  const said = bulletins(service);
  return {
    child_id: null,
    perms: isManager(who) ? {} : who.perms,
    invites: invitesFor(service, who.userId),
    name_resets: newsFor(service, mine, 'name_resets'),
    complaint_updates: newsFor(service, mine, 'complaint_updates'),
    cover_updates: newsFor(service, mine, 'cover_updates'),
    credential_changes: newsFor(service, mine, 'credential_changes'),
    child_notices: newsFor(service, family, 'child_notices'),
    child_shelf_batches: newsFor(service, family, 'child_shelf_batches'),
    ...said,
    broadcasts: [...newsFor(service, mine, 'broadcasts'), ...said.broadcasts!],
  };
}

/** Books that a child put on the shelf, for the parents to look over. */
function takeShelfBatches(
  service: Service,
  familyId: string,
  childId: string,
  batches: FieldsOf<ShelfBatch>[],
): void {
  for (const batch of batches) {
    addNews(service, { family: familyId }, 'child_shelf_batches', {
      id: batch.cut('id', 64) || newId(service),
      child_id: childId,
      book_ids: batch.texts('book_ids', Infinity).map((id) => bookBehind(service, familyId, id)),
      created_at: localTime(service.now()),
    });
  }
}
