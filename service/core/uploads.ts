const underWay = new Map<Promise<unknown>, string>();

/**
 * Notes that an upload is under way. It writes to the family's data only after its photos have been
 * processed, so a merge with another family has to wait until then.
 */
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
