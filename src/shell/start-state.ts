import { getCachedChildId } from '@/api/access';
import { subscribeGuest } from '@/api/guest';
import { getLangPrefs } from '@/api/languages';
import { logoutWithoutService } from '@/api/session';
import { subscribeAuth } from '@/api/token';
import { signal, useSignal } from '@/lib/signal';
import { NoLibrary } from '@/platform/no-library';
import { loadAppearancePref } from '@/settings/appearance';
import { getAgeAnswer, hasConsented, subscribeAgeAnswer } from '@/store/consent';
import { getDb } from '@/store/db';

import { learned, type StartState } from './start-rules';

/** Kept outside the root layout, which the browser's back button can rebuild without its state. */
const state = signal<StartState>({});

export const learn = (known: StartState): void => state.set(learned(state.get(), known));

/* The app finds all of this out while it is still loading, and uses each answer at once. */
void logoutWithoutService()
  .catch(() => undefined)
  .then(() => subscribeAuth((signedIn) => learn({ signedIn })));
subscribeGuest((guest) => learn({ guest }));
subscribeAgeAnswer((age) => learn({ age }));
getDb().then(
  () => learn({ library: 'open' }),
  (error) => {
    console.warn('[library]', error);
    learn({ library: error instanceof NoLibrary ? error.why : 'closed' });
  },
);
void loadAppearancePref().then(() => learn({ appearance: true }));
// Consent waits for the chosen language, so that no page is first drawn in another one.
void getLangPrefs()
  .catch(() => undefined)
  .then(hasConsented)
  .then((consent) => learn({ consent }));
void getAgeAnswer().then((age) => learn({ age }));
void getCachedChildId()
  .catch(() => null)
  .then((id) => learn({ childDevice: !!id }));

export const useStartState = (): StartState => useSignal(state);
