import { signal, useSignal } from '@/lib/signal';

/** How much room the tabs' titles leave free at the right, where the child's name stands. */
const room = signal(104);
export const setHeaderRoom = room.set;
export const useHeaderRoom = () => useSignal(room);
