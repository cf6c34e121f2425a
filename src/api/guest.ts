import { listenerSet, signal, useSignal } from '@/lib/signal';
import { kvDel } from '@/store/kv';

import { followLoaded } from './follow-loaded';

/** Stands in the place of a family's id while a guest looks at the sample family. */
export const DEMO_FAMILY_ID = 'demo';

/** In memory only: every start begins signed out or signed in, never as a guest. */
const guest = signal(false);
const listeners = listenerSet<[boolean]>();
let loaded: Promise<unknown> | null = null;

export async function loadGuest(): Promise<boolean> {
  // Earlier versions stored the flag.
  loaded ??= kvDel('guest_mode').catch(() => undefined);
  await loaded;
  return guest.get();
}

export const isGuestNow = guest.get;
export const useIsGuest = (): boolean => useSignal(guest);

export function setGuestFlag(on: boolean): void {
  guest.set(on);
  listeners.call(on);
}

/** Calls the listener once the flag is known, and on every change. */
export const subscribeGuest = (listener: (guest: boolean) => void): (() => void) =>
  followLoaded(listeners, loadGuest, listener);
