import { type FeedbackItem } from '@/api/wire/contributions';
import { parseJson } from '@/lib/json';
import { kvGet, kvSet } from '@/store/kv';

/** For each feedback, the time of the reply that the user has seen. */
type SeenReplies = Record<string, string>;

type Replied = Pick<FeedbackItem, 'id' | 'reply' | 'replied_at'>;

const KEY = 'feedback_reply_seen';

/**
 * Read from the database once. After that the app uses this copy, even if a change can't be stored.
 */
let known: SeenReplies | null = null;

export async function getSeenReplies(): Promise<SeenReplies> {
  if (known) return known;
  const stored = parseJson(await kvGet(KEY).catch(() => null));
  const isMap = typeof stored === 'object' && stored !== null && !Array.isArray(stored);
  return (known ??= isMap ? (stored as SeenReplies) : {});
}

/** A second reply to the same feedback is new again. */
export const isNewReply = ({ id, reply, replied_at }: Replied, seen: SeenReplies): boolean =>
  !!reply && !!replied_at && seen[id] !== replied_at;

export async function markRepliesSeen(items: Replied[]): Promise<SeenReplies> {
  const seen = await getSeenReplies();
  const fresh = items.filter((item) => isNewReply(item, seen));
  if (fresh.length === 0) return seen;
  const now = { ...seen };
  for (const { id, replied_at } of fresh) now[id] = replied_at!;
  known = now;
  await kvSet(KEY, JSON.stringify(now)).catch(() => undefined);
  return now;
}
