export function pageAddress(): string {
  const { pathname, search, hash } = window.location;
  return pathname + search + hash;
}

/**
 * Whether the browser has loaded this page again, by a reload or on the way back or forward. False
 * for an address that was typed, and for links and bookmarks.
 */
export function isLoadedAnew(): boolean {
  // The history's state would tell, too, but the router may have changed it by now.
  const loads = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return loads.some(({ type }) => type !== 'navigate');
}
