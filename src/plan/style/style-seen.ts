import { kvGet, kvSet } from '@/store/kv';

const key = (childId: string) => `plan_style_seen_${childId}`;

/** Whether somebody has found out that there are two kinds of plans. */
export const isPlanStyleSeen = async (childId: string): Promise<boolean> =>
  (await kvGet(key(childId))) === '1';

export async function markPlanStyleSeen(childId: string | null): Promise<void> {
  if (childId) await kvSet(key(childId), '1').catch(() => undefined);
}
