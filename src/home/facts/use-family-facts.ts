/*
 * Joins what several hooks report about access, guest state and the first sync into one object,
 * with the fields of `useNoChild` spread in last.
 */
import { useMyAccess } from '@/api/access';
import { useIsGuest } from '@/api/guest';

import { useLogsKnown, useNoChild } from '@/sync/first-sync';
import { STOCK_FIRST_BELOW, useKnownShelfCount } from '@/sync/shelf-count';

/** What the tab knows of the family besides its books. */
export function useFamilyFacts() {
  return {
    access: useMyAccess(),
    isGuest: useIsGuest(),
    known: useKnownShelfCount(STOCK_FIRST_BELOW),
    logsKnown: useLogsKnown(),
    ...useNoChild(),
  };
}

export type FamilyFacts = ReturnType<typeof useFamilyFacts>;
