/*
 * Provides the action that moves an away book back to the shelf, tells the user and then brings
 * the shelf up to date.
 */
import { notify } from '@/capsule';
import { useAction } from '@/lib/use-action';
import { noteChildShelfAdds } from '@/shelf/batches/outgoing';
import { type AwayBook, restoreFromAway } from '@/store/away';
import { shownTitle } from '@/strings/shown-title';
import { sync } from '@/sync';
import { useStrings } from '@/ui/use-strings';

/** Puts an away book on the shelf, also one that was only read somewhere else so far. */
export function useRestore(reload: () => Promise<void>) {
  const { home } = useStrings();
  const restore = async (_live: unknown, book: AwayBook) => {
    // The one step that must succeed: if it throws, the toast and the later steps are skipped.
    await restoreFromAway(book.id);
    noteChildShelfAdds([book.id]).catch(() => {});
    notify(home.restoredToast(shownTitle(book)), {
      tone: 'success',
      detail: null,
      route: `/book/${book.id}`,
    });
    // Not awaited, and a failure is ignored, so the restore also completes when syncing fails.
    sync().catch(() => {});
    reload().catch((error) => console.warn('[shelf]', error));
  };
  return useAction(restore, ({ id }) => id);
}
