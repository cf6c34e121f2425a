import { localDate } from '@/lib/day';
import { inTurn } from '@/lib/in-turn';
import { localDataRev } from '@/store/db';

const NEVER = '';

/** Includes the day, since the figures for today and this week change at midnight. */
const revisionNow = () => `${localDate()} ${localDataRev()}`;

/** Runs one load at a time. Many changes during a load cause only one more. */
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
      // The next return to the tab then tries again, even if no data has changed.
      requested = NEVER;
      console.warn('[shelf]', error);
    });
  };
  return { reload, reloadIfChanged };
}
