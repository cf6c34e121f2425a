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

/** Outlives the root layout, which a browser's history can mount anew. */
const state = signal<StartState>({});

export const learn = (known: StartState): void => state.set(learned(state.get(), known));

/* Everything is asked while the app is still being loaded; each answer counts as soon as it is there. */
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
// No page begins in another language.
void getLangPrefs()
  .catch(() => undefined)
  .then(hasConsented)
  .then((consent) => learn({ consent }));
void getAgeAnswer().then((age) => learn({ age }));
void getCachedChildId()
  .catch(() => null)
  .then((id) => learn({ childDevice: !!id }));

export const useStartState = (): StartState => useSignal(state);
