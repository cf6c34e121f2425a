import { scopeGuard } from '@/lib/scope';

import { addCoverTask, listCoverTasks, resumeCoverJobs } from './cover-jobs';
import { type CoverTask } from './cover-task';
import { jobStore, storedRecords } from './job-store';

type CoverInHand = Omit<CoverTask, 'at'>;

/** What an open scan screen knows of its covers while nobody sees it: a phone may end the app then. */
const store = jobStore<CoverInHand>({
  key: 'covers_in_hand',
  read: (stored) => storedRecords(stored) as unknown as CoverInHand[],
  isLoss: () => false,
});

export const keepInHand = (covers: CoverInHand[]): Promise<void> => store.change(() => covers);

/** The app has ended with them: they are looked for in the background. */
export async function resumeCoversInHand(): Promise<void> {
  const [left, tasks] = await scopeGuard()(Promise.all([store.list(), listCoverTasks()]));
  if (left.length === 0) return;
  await addCoverTask(...left.filter(({ id }) => tasks.every((task) => task.id !== id)));
  await keepInHand([]);
  await resumeCoverJobs();
}
