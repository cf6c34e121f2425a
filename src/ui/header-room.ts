import { signal, useSignal } from '@/lib/signal';

/** What the child's name takes at the right end of the tabs' first line; their titles leave it free. */
const room = signal(104);
export const setHeaderRoom = room.set;
export const useHeaderRoom = () => useSignal(room);
