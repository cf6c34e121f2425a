import { clearInbox, getCapsuleState, yieldNotices } from '@/capsule';

/** What the user was told since the last time, the oldest first: title, detail and route. */
export async function told(): Promise<(string | null)[][]> {
  // Entries wait for the inbox to be read.
  await new Promise((resolve) => setTimeout(resolve, 10));
  const { inbox } = getCapsuleState();
  clearInbox();
  yieldNotices();
  return inbox.map(({ title, detail, route }) => [title, detail, route]).reverse();
}
