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
  const { columns, perChild, own = [] } = TABLES[tab];
  return {
    ...values,
    created_at: stored?.created_at ?? values.created_at,
    ...Object.fromEntries(own.map((name) => [name, stored?.[name] ?? null])),
    ...(who.childId && perChild && stored && { child_id: stored.child_id }),
    ...(columns.includes('user_id') && !isManager(who) && signed(who, values, stored)),
    ...(tab === 'book_lists' && { kind: 'family', sort_key: 0 }),
    ...(tab === 'wishlist' && reviewed(who, values, target)),
    ...(tab === 'reading_logs' && measured(service, who, values, stored)),
  };
}

/** Only managers sign for others. Whoever else changes a row leaves its signature as it is. */
function signed(who: Member, values: Values, stored: Values | null): Values {
  if (stored) return { user_id: stored.user_id, user_name: stored.user_name };
  return { user_id: who.childId || values.user_id ? who.userId : null };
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
  const names = ['review_status', 'review_reason', 'review_note', 'reviewed_by'];
  return { ...reminded, ...Object.fromEntries(names.map((name) => [name, answer[name] ?? null])) };
}

/** A child that may not log readings by hand can only lower the minutes that were measured. */
function measured(service: Service, who: Member, sent: Values, stored: Values | null): Values {
  const { childId, familyId } = who;
  if (!stored || !childId || childPerms(service, familyId, childId).manual_log) return {};
  const [minutes, had] = [sent.duration_min, stored.duration_min];
  const least = had && minutes ? Math.min(Number(minutes), Number(had)) : had;
  return { read_at: stored.read_at, duration_min: least };
}
