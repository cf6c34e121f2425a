import { localDate } from '@/lib/day';
import { inTurn } from '@/lib/in-turn';
import { localDataRev } from '@/store/db';

const NEVER = '';

/** What was read today and this week changes with the day alone. */
const revisionNow = () => `${localDate()} ${localDataRev()}`;

/** Loads one after another; a burst of changes during one load causes one more. */
export function reloadsOf(load: () => Promise<void>) {
  const turn = inTurn();
  let loaded = NEVER;
  let requested = NEVER;

  const reload = (force = true): Promise<void> =>
    turn(async () => {
      const revision = revisionNow();
      if (!force && revision === loaded) return;
      await load();
      loaded = revision;
    });

  const reloadIfChanged = (): void => {
    const revision = revisionNow();
    if (revision === loaded || revision === requested) return;
    requested = revision;
    reload(false).catch((error) => {
      // Coming back to the tab tries again, though nothing has changed.
      requested = NEVER;
      console.warn('[shelf]', error);
    });
  };
  return { reload, reloadIfChanged };
}
