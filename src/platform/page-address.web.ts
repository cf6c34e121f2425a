export function pageAddress(): string {
  const { pathname, search, hash } = window.location;
  return pathname + search + hash;
}

/** A page that was here before, not one whose address was typed or kept as a bookmark. */
export function isLoadedAnew(): boolean {
  // The history tells it, too, but the router may have written there by now.
  const loads = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return loads.some(({ type }) => type !== 'navigate');
}
