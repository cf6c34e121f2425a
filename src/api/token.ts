import { inTurn } from '@/lib/in-turn';
import { finishOnboarding } from '@/lib/onboarding';
import { moveScopeEpoch, ScopeLeft } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { readSecret, writeSecret } from '@/platform/secure-store';

import { followLoaded } from './follow-loaded';
import { keptMe } from './kept-me';
import { keepServerWithToken } from './server';

const ENTRY = 'quarlo_token';

/** `undefined` until it was read. */
let token: string | null | undefined;
let reading: Promise<string | null> | null = null;
let signOuts = 0;
const listeners = listenerSet<[signedIn: boolean]>();
const writing = inTurn();

/** Writes wait for each other, and each stores the token as it is by then: the newest one stays. */
const store = () =>
  writing(async () => {
    await writeSecret(ENTRY, token ?? null);
    await keepServerWithToken(Boolean(token)).catch(() => undefined);
  });

export async function getToken(): Promise<string | null> {
  if (token === undefined) {
    reading ??= readSecret(ENTRY).catch(() => null);
    const stored = await reading;
    // A sign-in may have set a newer token meanwhile.
    if (token === undefined) token = stored || null;
  }
  return token;
}

/** The token for code that can't wait, such as image sources; null until it has been read. */
export const currentToken = (): string | null => token ?? null;

/** Signs in, or out with null. */
export async function setToken(next: string | null): Promise<void> {
  token = next || null;
  moveScopeEpoch();
  keptMe.forget();
  if (!token) {
    signOuts += 1;
    finishOnboarding();
  }
  await store();
  listeners.call(token !== null);
}

/**
 * For work that changes the session. The check that it returns throws if somebody has signed out
 * since, even if somebody has signed in again.
 */
export function signInCheck(): () => void {
  const before = signOuts;
  return () => {
    if (before !== signOuts) throw new ScopeLeft('superseded');
  };
}

/**
 * The same session goes on under a new token, unless it has ended meanwhile. If a full phone can't
 * store the new one, the session goes on under the stored one: the service ends a token that is no
 * longer used, and the next start would find no other.
 */
export const renewToken = (from: string | null, to: string): Promise<void> =>
  writing(async () => {
    if (token !== from) return;
    await writeSecret(ENTRY, to);
    if (token === from) token = to;
  });

/** Calls the listener once the token is known, and with every sign-in and sign-out. */
export const subscribeAuth = (listener: (signedIn: boolean) => void): (() => void) =>
  followLoaded(listeners, async () => (await getToken()) !== null, listener);
