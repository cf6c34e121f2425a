import { kvGet, kvSet } from '@/store/kv';
import { currentStrings } from '@/strings';

import { seedDemoData } from './demo';
import { ApiError } from './errors';
import { DEMO_FAMILY_ID, setGuestFlag } from './guest';
import { request } from './request';
import { confirmLossSlot, countAllAsUnsent, scopeTurn, wipeLocalScope } from './scope';
import { type DemoBooks } from './wire/demo';

async function fetchDemoBooks(): Promise<DemoBooks | null> {
  const held = encodeURIComponent((await kvGet('active_family_id')) ?? '');
  const books = `/demo/books?held_family=${held}`;
  return request<DemoBooks | null>(books, { auth: false, timeoutMs: 15_000 });
}

/**
 * Lets somebody look around without an account. The sample family replaces the data on this phone.
 * If unsent changes would be lost, which the app has promised to keep after a sign-out, the user is
 * asked first. Returns false if they say no.
 */
export async function enterGuest(): Promise<boolean> {
  const { items = [], is_last_copy: isLastCopy } = (await fetchDemoBooks()) ?? {};
  if (!items.some(({ role }) => role === 'shelf')) {
    throw new ApiError(0, currentStrings().guest.demoUnavailable);
  }
  return scopeTurn(async () => {
    if (isLastCopy) await countAllAsUnsent();
    if ((await confirmLossSlot.call()) === 'refused') return false;
    await wipeLocalScope();
    await seedDemoData(items);
    await kvSet('active_family_id', DEMO_FAMILY_ID);
    setGuestFlag(true);
    return true;
  });
}
