import { localDate } from '@/lib/day';
import { inTurn } from '@/lib/in-turn';
import { parseJson } from '@/lib/json';
import { kvGet, kvSet } from '@/store/kv';
import { bookIdNow } from '@/sync';

import { type EarnedBadge } from './badge';

/**
 * The lists of announced badges are changed one after the other. Otherwise one change could undo
 * another.
 */
const oneByOne = inTurn();

const keyOf = (childId: string | null) => `milestones_seen_${childId ?? '-'}`;

/** The badge's id as it is now: it may end with the id of a book, which can change. */
export const badgeIdNow = (id: string): string => id.replace(/[^:]+$/, (last) => bookIdNow(last));

async function read(childId: string | null): Promise<string[] | null> {
  const list = parseJson(await kvGet(keyOf(childId)));
  return Array.isArray(list) ? list.map(String) : null;
}

const write = (childId: string | null, ids: Iterable<string>) =>
  kvSet(keyOf(childId), JSON.stringify([...ids]));

/**
 * The badges that were already announced. If the phone has no list of them yet, it begins one with
 * all badges from before today, except those in `except`. Otherwise the family would hear of years
 * of reading at once.
 */
export const loadSeen = (
  childId: string | null,
  earned: EarnedBadge[],
  except: ReadonlySet<string> = new Set(),
): Promise<Set<string>> =>
  oneByOne(async () => {
    const known = await read(childId);
    if (known) return new Set(known);
    const today = localDate();
    const old = earned.filter(({ id, date }) => date < today && !except.has(id));
    const seen = new Set(old.map(({ id }) => id));
    await write(childId, seen);
    return seen;
  });

export async function markMilestonesSeen(childId: string | null, ids: string[]): Promise<void> {
  if (ids.length === 0) return;
  await oneByOne(async () => {
    const known = (await read(childId)) ?? [];
    await write(childId, new Set([...known, ...ids.map(badgeIdNow)]));
  });
}
