import { isManager, type Member } from '../core/callers';
import { type Row, type Values, valuesOf } from '../core/rows';
import { type Service } from '../core/service';
import { childPerms } from '../family/rights';
import { TABLES } from './tables';

export const isHidden = (who: Member, values: Values, target: Row | null) => {
  if (target) return target.hidden === 1 && values.private !== 0;
  return who.childId !== null && values.private !== 0;
};

/**
 * The row as it is stored. Some things the service knows better than the phone, such as who has
 * written a note, or answered a wish.
 */
export function settle(
  service: Service,
  who: Member,
  tab: string,
  values: Values,
  target: Row | null,
): Values {
  const stored = target && valuesOf(target);
  const settled: Values = { ...values, created_at: stored?.created_at ?? values.created_at };
  const { columns, perChild, own = [] } = TABLES[tab];
  for (const name of own) settled[name] = stored?.[name] ?? null;
  if (who.childId && perChild && stored) settled.child_id = stored.child_id;
  if (columns.includes('user_id') && !isManager(who)) {
    settled.user_id = stored ? stored.user_id : values.user_id && who.userId;
    if (who.childId) settled.user_id = stored?.user_id ?? who.userId;
    if (stored) settled.user_name = stored.user_name;
  }
  if (tab === 'book_lists') Object.assign(settled, { kind: 'family', sort_key: 0 });
  if (tab === 'wishlist') Object.assign(settled, reviewed(who, values, target));
  if (tab === 'reading_logs' && who.childId && stored) {
    const { manual_log: byHand } = childPerms(service, who.familyId, who.childId);
    if (!byHand) Object.assign(settled, measured(values, stored));
  }
  return settled;
}

/**
 * What a wish says of its answer and of reminders. Only managers answer it. A child may ask again
 * once it knows the answer, and is the only one who reminds.
 */
function reviewed(who: Member, values: Values, target: Row | null): Values {
  // If a deleted wish is made again, its old answer doesn't count any more.
  const stored = target && !target.deleted ? valuesOf(target) : null;
  const { review_status: status = null } = values;
  const reminded = who.childId ? {} : { nudged_at: stored?.nudged_at ?? null };
  if (isManager(who)) {
    const isDecided = status === 'approved' || status === 'declined';
    const reviewer = status === stored?.review_status ? stored?.reviewed_by : who.userId;
    return { ...reminded, reviewed_by: isDecided ? (reviewer ?? null) : null };
  }
  // After a backup of the service was restored, anybody's phone may bring back a child's wish that
  // still waits for an answer.
  const isBack = !target && status === 'pending';
  const asked = who.childId || isBack ? 'pending' : null;
  const answer: Values = !stored || status === asked ? { review_status: asked } : stored;
  const columns = ['review_status', 'review_reason', 'review_note', 'reviewed_by'];
  return {
    ...reminded,
    ...Object.fromEntries(columns.map((name) => [name, answer[name] ?? null])),
  };
}

/** A child that may not log readings by hand can only lower the minutes that were measured. */
function measured({ duration_min: minutes }: Values, { read_at, duration_min: had }: Values) {
  return { read_at, duration_min: had && minutes ? Math.min(Number(minutes), Number(had)) : had };
}
