import { Refusal } from './refusal';

const MOST_BYTES = 200 * 1024 * 1024;

const taken = new Map<string, number>();

/** What a household sends takes room in memory until the returned function is called. */
export function takeRoom(household: string, bytes: number): () => void {
  const all = (taken.get(household) ?? 0) + bytes;
  // Phones send later what they can't now, but throw away photos that are refused for good.
  if (all > MOST_BYTES) throw new Refusal(503, 'server_not_ready');
  taken.set(household, all);
  return () => {
    const left = (taken.get(household) ?? 0) - bytes;
    if (left > 0) taken.set(household, left);
    else taken.delete(household);
  };
}
