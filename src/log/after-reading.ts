import { notify } from '@/capsule';
import { inBackground } from '@/lib/in-background';
import { type Celebrating, celebrateReading } from '@/milestones/celebrate';
import { sync } from '@/sync';

import { checkReaction } from './reaction/ask';

export interface Following extends Celebrating {
  /** Left out where the page itself says that the reading is logged. */
  notice?: { title: string; detail: string; bookId: string };
  /** The reading about which the app may ask how the child liked the book. */
  asksAbout?: { logId: string; bookId: string; minutes: number | null } | false;
}

/** Starts, in the background, all that follows when a reading was logged or changed. */
export function afterReading(
  childId: string | null,
  { notice, asksAbout, ...celebrating }: Following,
): void {
  void sync();
  if (notice) {
    const { title, detail, bookId } = notice;
    notify(title, { tone: 'success', detail, route: `/book/${bookId}` });
  }
  void celebrateReading(childId, celebrating);
  if (asksAbout) {
    const { logId, bookId, minutes } = asksAbout;
    inBackground('log', checkReaction(logId, bookId, childId, minutes));
  }
}
