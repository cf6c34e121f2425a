/**
 * Colours the browser's own bar, and the background that shows when a page is pulled beyond its
 * end.
 */
export function setRootColor(color: string): void {
  document.body.style.backgroundColor = color;
  const bars = document.querySelectorAll<HTMLMetaElement>('[name=theme-color]');
  for (const bar of bars) bar.content = color;
}
