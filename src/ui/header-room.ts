import { Column, ShelfColumn } from '@/constants/metrics';
import { signal, useSignal } from '@/lib/signal';

import { useColumn } from './use-column';

/** How much room the tabs' titles leave free at the right, where the child's name stands. */
const room = signal(104);
export const setHeaderRoom = room.set;

/** The child's name stands at the edge of the shelf's column, which may lie beyond the title's own. */
export function useHeaderRoom(column = Column): number {
  const beyond = useColumn(column).beside - useColumn(ShelfColumn).beside;
  return Math.max(0, useSignal(room) - beyond);
}
