import { getCapsuleState, reloadInbox, resetCapsule } from '@/capsule';

/** What the inbox was told since the last time, the oldest first: title, detail and route. */
export async function told(): Promise<(string | null)[][]> {
  // Entries wait for the inbox to be read.
  await new Promise((resolve) => setTimeout(resolve, 10));
  const { inbox } = getCapsuleState();
  resetCapsule();
  await reloadInbox();
  return inbox.map(({ title, detail, route }) => [title, detail, route]).reverse();
}
