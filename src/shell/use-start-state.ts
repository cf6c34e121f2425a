/*
 * Gathers the facts that the start depends on in one object, which begins empty. A missing key
 * means that the answer isn't known yet, which differs from `false`. Subscriptions keep their
 * facts up to date, while the other questions are asked once per mount.
 */
import { useEffect, useState } from 'react';

import { getCachedChildId } from '@/api/access';
import { subscribeGuest } from '@/api/guest';
import { getLangPrefs } from '@/api/languages';
import { subscribeAuth } from '@/api/token';
import { holdTab } from '@/platform/tab';
import { loadAppearancePref } from '@/settings/appearance';
import { getAgeAnswer, hasConsented, subscribeAgeAnswer } from '@/store/consent';

import { type StartState } from './start-rules';

/** Everything is asked at once; each answer counts as soon as it is there. */
export function useStartState(): [StartState, (known: StartState) => void] {
  const [state, setState] = useState<StartState>({});
  // Merges into the latest state, since two answers may arrive before the next render and a spread
  // of `state` would lose one.
  const learn = (known: StartState) => setState((before) => ({ ...before, ...known }));

  useEffect(() => {
    const tell = (known: StartState) => setState((before) => ({ ...before, ...known }));
    const stops = [
      subscribeAuth((signedIn) => tell({ signedIn })),
      subscribeGuest((guest) => tell({ guest })),
      subscribeAgeAnswer((age) => tell({ age })),
    ];
    holdTab().then(
      () => tell({ elsewhere: false }),
      () => tell({ elsewhere: true }),
    );
    void loadAppearancePref().then(() => tell({ appearance: true }));
    void hasConsented().then((consent) => tell({ consent }));
    void getAgeAnswer().then((age) => tell({ age }));
    // A failed lookup counts as no child's device, so the key doesn't stay missing.
    void getCachedChildId()
      .catch(() => null)
      .then((id) => tell({ childDevice: !!id }));
    void getLangPrefs().catch(() => undefined);
    return () => stops.forEach((stop) => stop());
  }, []);
  return [state, learn];
}
