import { useEffect, useState } from 'react';

import { isRecent } from '@/lib/is-recent';
import { kvGet, kvSet } from '@/store/kv';

const key = (childId: string) => `plan_entry_dismissed_${childId}`;
const USED = 'used';
const REMINDS_AFTER_MS = 30 * 86_400_000;

/** `stored` is when the user said "not now", or `USED` after they have chosen the other plan. */
const isEntryHidden = (stored: string | null): boolean =>
  stored === USED || isRecent(Number(stored), REMINDS_AFTER_MS);

/** Whether to show the invitation to the plan for reading alone, and the ways to hide it. */
export function useSoloEntry(childId: string | null) {
  const [hidden, setHidden] = useState<Record<string, boolean>>({});
  useEffect(() => {
    if (!childId) return;
    let newest = true;
    kvGet(key(childId)).then(
      (stored) => newest && setHidden((was) => ({ ...was, [childId]: isEntryHidden(stored) })),
      () => undefined,
    );
    return () => {
      newest = false;
    };
  }, [childId]);

  const hide = (mark: string) => {
    if (!childId) return;
    setHidden({ ...hidden, [childId]: true });
    void kvSet(key(childId), mark).catch(() => undefined);
  };
  return {
    invites: !!childId && hidden[childId] === false,
    dismiss: () => hide(String(Date.now())),
    /** Ends the invitation for good: a user who has chosen the other plan once knows how to. */
    end: () => hide(USED),
  };
}
