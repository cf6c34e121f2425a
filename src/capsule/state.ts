import { listenerSet } from '@/lib/signal';

import { type CapsuleState } from './types';

const EMPTY: CapsuleState = {
  action: null,
  tasks: [],
  notice: null,
  unseen: 0,
  inbox: [],
  pins: [],
};

let state = EMPTY;
const listeners = listenerSet<[CapsuleState]>();

/** The same object until the next change. Nobody writes to it: a change makes new lists. */
export const getCapsuleState = (): CapsuleState => state;

export const onCapsuleChange = listeners.add;

/** Changes the state, and calls the listeners at once. */
export function changeCapsule(change: Partial<CapsuleState>): void {
  state = { ...state, ...change };
  listeners.call(state);
}
