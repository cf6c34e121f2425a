import { localDate } from '@/lib/day';
import { inTurn } from '@/lib/in-turn';
import { parseJson } from '@/lib/json';
import { kvGet, kvSet } from '@/store/kv';
import { bookIdNow } from '@/sync';

import { type EarnedBadge } from './badge';

/** The badges that the family was told of. Reading and writing a list is one step. */
const oneByOne = inTurn();

const keyOf = (childId: string | null) => `milestones_seen_${childId ?? '-'}`;

/** A badge may be about a book that has got another id since. */
export const badgeIdNow = (id: string): string => id.replace(/[^:]+$/, (last) => bookIdNow(last));

async function read(childId: string | null): Promise<string[] | null> {
  const list = parseJson(await kvGet(keyOf(childId)));
  return Array.isArray(list) ? list.map(String) : null;
}

const write = (childId: string | null, ids: Iterable<string>) =>
  kvSet(keyOf(childId), JSON.stringify([...ids]));

/** Whoever has read for years before the first look is not told of all that at once. */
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
