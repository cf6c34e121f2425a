/*
 * Keeps a merge request as a row of `merges`: the first route inserts it, the second writes its
 * answer. Accepting waits for both families' uploads, then records the answer and joins the
 * families in one transaction. Both routes let the same call be repeated.
 */
import { type Callers } from '../core/callers';
import { missing, Refusal } from '../core/refusal';
import { newId, type Service } from '../core/service';
import { uploadsEnded } from '../core/uploads';
import { findByCode } from '../family/families';
import { type Merge, mergeOf } from '../family/snapshot';
import { mergeFamilies } from './merge-families';

/** Two families become one: the owner of one family asks, and the owner of the other answers. */
export function mergingRoutes({ owner }: Callers, service: Service): void {
  const { db } = service;

  owner.post('/family/merge/request', ({ who, body }) => {
    const other = findByCode(service, body.required('invite_code', 12));
    // Anything but 'theirs', even no value, keeps the asking family.
    const primary = body.text('primary_side') === 'theirs' ? other.id : who.familyId;
    const asked = mergeOf(service, who.familyId);
    // The same request sent twice succeeds without a second row.
    if (asked?.to_id === other.id && asked.primary_id === primary) return;
    const busy = asked || mergeOf(service, other.id);
    if (other.id === who.familyId || busy) throw new Refusal(409, 'merge_busy');
    db.run(
      'INSERT INTO merges (id, from_id, to_id, primary_id) VALUES (?, ?, ?, ?)',
      newId(service),
      who.familyId,
      other.id,
      primary,
    );
  });

  owner.post<{ family_id: string }>('/family/merge/:id/:action', async ({ who, param }) => {
    const [id, action] = [param('id'), param('action')];
    const sql = 'SELECT * FROM merges WHERE id = ? AND ? IN (from_id, to_id)';
    const find = () => db.get<Merge>(sql, id, who.familyId);
    const asked = find();
    if (asked && action === 'accept') await uploadsEnded(asked.from_id, asked.to_id);
    // Reads again, since another call may have answered during the wait.
    const merge = find();
    if (!merge || (merge.answer && merge.answer !== action)) throw missing('merge_not_found');
    const answer = { family_id: merge.primary_id };
    // Repeating an answer returns the same family without merging twice.
    if (merge.answer) return answer;
    const allowed = merge.to_id === who.familyId ? ['accept', 'decline'] : ['cancel'];
    if (!allowed.includes(action)) throw new Refusal(403, 'not_allowed');
    db.transaction(() => {
      db.run('UPDATE merges SET answer = ? WHERE id = ?', action, id);
      if (action !== 'accept') return;
      // If family A asks B and B is primary, A is the one that ends.
      const gone = merge.primary_id === merge.from_id ? merge.to_id : merge.from_id;
      mergeFamilies(service, gone, merge.primary_id);
    });
    return answer;
  });
}
