const underWay = new Map<Promise<unknown>, string>();

/** What photos are for is written once they have been looked at, and their family must be there then. */
export function noteUpload(familyId: string, answer: Promise<unknown>): void {
  underWay.set(answer, familyId);
  const end = () => underWay.delete(answer);
  answer.then(end, end);
}

/** Waits until none of the families has an upload under way. */
export async function uploadsEnded(...familyIds: string[]): Promise<void> {
  const open = [...underWay].flatMap(([answer, id]) => (familyIds.includes(id) ? answer : []));
  if (open.length === 0) return;
  await Promise.allSettled(open);
  await uploadsEnded(...familyIds);
}
