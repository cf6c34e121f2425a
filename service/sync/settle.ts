import { isManager, type Member } from '../core/callers';
import { type Row, type Values } from './rows';
import { TABLES } from './tables';

export const isHidden = (who: Member, values: Values, target: Row | undefined | null) => {
  if (target) return target.hidden === 1 && values.private !== 0;
  return who.childId !== null && values.private !== 0;
};

/** What the service knows better than the phone: who wrote something, and who decided. */
export function settle(
  who: Member,
  tab: string,
  values: Values,
  stored: Values | null,
  isInformed: boolean,
): Values {
  const settled: Values = { ...values, created_at: stored?.created_at ?? values.created_at };
  const { columns, perChild, own = [] } = TABLES[tab];
  for (const name of own) settled[name] = stored?.[name] ?? null;
  if (who.childId && perChild && tab !== 'children') settled.child_id = who.childId;
  if (columns.includes('user_id') && !isManager(who)) {
    settled.user_id = stored ? stored.user_id : values.user_id && who.userId;
    if (who.childId) settled.user_id = stored?.user_id ?? who.userId;
  }
  if (tab === 'book_lists') Object.assign(settled, { kind: 'family', sort_key: 0 });
  if (tab === 'wishlist') Object.assign(settled, reviewed(who, values, stored, isInformed));
  return settled;
}

/** A child asks, reminds, and asks again once it knows the answer; only a grown-up answers. */
function reviewed(who: Member, values: Values, stored: Values | null, isInformed: boolean): Values {
  const { review_status: status } = values;
  const open = { review_status: 'pending', review_reason: null, review_note: null };
  if (who.childId) {
    if (!stored || (isInformed && status === 'pending')) return { ...open, reviewed_by: null };
    return Object.fromEntries(Object.keys(open).map((name) => [name, stored[name] ?? null]));
  }
  const isDecided = status === 'approved' || status === 'declined';
  const reviewer = status === stored?.review_status ? stored?.reviewed_by : who.userId;
  return {
    nudged_at: stored?.nudged_at ?? null,
    reviewed_by: isDecided ? (reviewer ?? null) : null,
  };
}
