import { useEffect, useState } from 'react';

import { isRecent } from '@/lib/is-recent';
import { kvGet, kvSet } from '@/store/kv';

const key = (childId: string) => `plan_entry_dismissed_${childId}`;
const USED = 'used';
const REMINDS_AFTER_MS = 30 * 86_400_000;

/** What is stored: when somebody said "not now", or that they have changed plans once. */
const isEntryHidden = (stored: string | null): boolean =>
  stored === USED || isRecent(Number(stored), REMINDS_AFTER_MS);

/** Whether to invite a child that has grown to the plan for reading alone. */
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
    /** For good: whoever has changed plans knows the way. */
    end: () => hide(USED),
  };
}
