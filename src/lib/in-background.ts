/** For work that nobody waits for, and whose failure changes nothing for the user. */
export const inBackground = (area: string, work: Promise<unknown>): void =>
  void work.catch((error) => console.warn(`[${area}]`, error));
