export function pageAddress(): string {
  const { pathname, search, hash } = window.location;
  return pathname + search + hash;
}

/** A page that was here before, not one whose address was typed or kept as a bookmark. */
export const isLoadedAnew = (): boolean => window.history.state !== null;
