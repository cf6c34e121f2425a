import { isManager, type Member } from '../core/callers';
import { type Row, type Values, valuesOf } from '../core/rows';
import { type Service } from '../core/service';
import { childPerms } from '../family/rights';
import { TABLES } from './tables';

export const isHidden = (who: Member, values: Values, target: Row | null) => {
  if (target) return target.hidden === 1 && values.private !== 0;
  return who.childId !== null && values.private !== 0;
};

/** What the service knows better than the phone: who wrote something, and who decided. */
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

/** Managers answer a wish. Others ask, and ask anew once they know the answer; children remind. */
function reviewed(who: Member, values: Values, target: Row | null): Values {
  // An old answer doesn't decide over a wish that is taken up anew.
  const stored = target && !target.deleted ? valuesOf(target) : null;
  const { review_status: status = null } = values;
  const reminded = who.childId ? {} : { nudged_at: stored?.nudged_at ?? null };
  if (isManager(who)) {
    const isDecided = status === 'approved' || status === 'declined';
    const reviewer = status === stored?.review_status ? stored?.reviewed_by : who.userId;
    return { ...reminded, reviewed_by: isDecided ? (reviewer ?? null) : null };
  }
  // Anybody's phone may bring a child's question back to an older copy of these data.
  const isBack = !target && status === 'pending';
  const asked = who.childId || isBack ? 'pending' : null;
  const answer: Values = !stored || status === asked ? { review_status: asked } : stored;
  const columns = ['review_status', 'review_reason', 'review_note', 'reviewed_by'];
  return {
    ...reminded,
    ...Object.fromEntries(columns.map((name) => [name, answer[name] ?? null])),
  };
}

/** A child that doesn't log by hand may only say that it read for less time than was measured. */
function measured({ duration_min: minutes }: Values, { read_at, duration_min: had }: Values) {
  return { read_at, duration_min: had && minutes ? Math.min(Number(minutes), Number(had)) : had };
}
