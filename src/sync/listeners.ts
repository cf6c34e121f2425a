/*
 * Carries news of readings from other devices and of changed book ids from whoever calls `tell…`
 * to whoever has subscribed with `on…`.
 */
import { listenerSet } from '@/lib/signal';

import { type BookRemap } from './slots';

/** A reading that came from another device. */
export interface RemoteLog {
  id: string;
  child_id: string | null;
}

const remoteLogs = listenerSet<[RemoteLog[]]>();
const remapped = listenerSet<[BookRemap[]]>();

export const onRemoteLogs = remoteLogs.add;
export const tellRemoteLogs = remoteLogs.call;
export const onLocalBookRemapped = remapped.add;
export const tellLocalBookRemapped = remapped.call;
