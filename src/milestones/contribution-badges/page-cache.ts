import { type ContributionsPage } from '@/api/wire/contributions';

import { keptAnswer } from './kept';

/** The first page of the user's contributions, to be shown before the service answers. */
const page = keptAnswer<ContributionsPage>('contributions_page_cache');

export const cachedContributions = page.get;

export function cacheContributions(fresh: ContributionsPage, count: number): Promise<void> {
  const isEmpty = fresh.items.length === 0 && Object.keys(fresh.family.counts).length === 0;
  return page.set(isEmpty ? null : { ...fresh, items: fresh.items.slice(0, count), next: null });
}

export async function patchCachedNamePublic(name_public: boolean): Promise<void> {
  const kept = await page.get();
  if (kept) await page.set({ ...kept, name_public });
}
