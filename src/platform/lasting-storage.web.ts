/** A browser that runs short of room may clear what pages keep, unless it was asked not to. */
export async function keepStorage(): Promise<void> {
  if (!(await navigator.storage?.persisted())) await navigator.storage?.persist();
}
