import { signal, useSignal } from '@/lib/signal';

/** Whether the arrow that points at the capsule is hidden, for example while a sheet is open. */
const blocked = signal(false);

export const getGuideArrowBlocked = blocked.get;
export const setGuideArrowBlocked = blocked.set;
export const subscribeGuideArrowBlocked = blocked.subscribe;
export const useGuideArrowBlocked = () => useSignal(blocked);
