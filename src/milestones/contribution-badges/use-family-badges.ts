import { type FamilyBadges } from '@/api/wire/contributions';
import { useLoad } from '@/lib/use-load';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';

import { cachedBadges, loadBadges } from './family-badges';

/** The family's badges as this phone knows them, until the service has answered. */
export function useFamilyBadges(wanted: boolean): { data: FamilyBadges | null; failed: boolean } {
  const known = useLoad(async () => (wanted ? cachedBadges() : null), String(wanted));
  const fresh = useLoad(async () => (wanted ? loadBadges() : null), String(wanted));
  useReloadOnReturn(fresh.reload);
  return { data: fresh.data ?? known.data ?? null, failed: !!fresh.error };
}
