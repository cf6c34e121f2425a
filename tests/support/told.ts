import { clearInbox, getCapsuleState, yieldNotices } from '@/capsule';

/** Empties the inbox. Returns title, detail and route of each notice in it, the oldest first. */
export async function told(): Promise<(string | null)[][]> {
  // A notice reaches the inbox only after the stored inbox has been loaded.
  await new Promise((resolve) => setTimeout(resolve, 10));
  const { inbox } = getCapsuleState();
  clearInbox();
  yieldNotices();
  return inbox.map(({ title, detail, route }) => [title, detail, route]).reverse();
}
