/*
 * Wraps the picked books in actions to toggle, replace and clear the ticks.
 */
import { toggled } from '@/lib/toggled';
import { usePickedBooks } from '@/sync/use-picked-books';

/**
 * One shared set, so that `marked` keeps its identity while nothing is picked.
 */
const NONE: ReadonlySet<string> = new Set();

/** Books that are ticked in a list. */
export function useMarks() {
  const [marked, setMarked] = usePickedBooks();
  return {
    marked: marked ?? NONE,
    toggle: (id: string) => setMarked((was) => toggled(was, id)),
    mark: (ids: string[]) => setMarked(new Set(ids)),
    clear: () => setMarked(null),
  };
}
