import { kvSet } from '@/store/kv';
import { currentStrings } from '@/strings';

import { seedDemoData } from './demo';
import { ApiError } from './errors';
import { DEMO_FAMILY_ID, setGuestFlag } from './guest';
import { request } from './request';
import { scopeTurn, wipeLocalScope } from './scope';
import { type DemoBooks } from './wire/demo';

export const fetchDemoBooks = () =>
  request<DemoBooks | null>('/demo/books', { auth: false, timeoutMs: 15_000 });

/**
 * Lets somebody look around without an account. What this phone holds is wiped without asking: ask
 * before, when changes wait to be sent.
 */
export async function enterGuest(): Promise<void> {
  const items = (await fetchDemoBooks())?.items ?? [];
  if (!items.some(({ role }) => role === 'shelf')) {
    throw new ApiError(0, currentStrings().guest.demoUnavailable);
  }
  await scopeTurn(async () => {
    await wipeLocalScope();
    await seedDemoData(items);
    await kvSet('active_family_id', DEMO_FAMILY_ID);
    setGuestFlag(true);
  });
}
