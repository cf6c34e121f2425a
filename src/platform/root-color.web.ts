/** What shows behind the app's pages, such as when one is pulled beyond its end, and in the browser's own bar. */
export function setRootColor(color: string): void {
  document.body.style.backgroundColor = color;
  const bars = window.top!.document.querySelectorAll<HTMLMetaElement>('[name=theme-color]');
  for (const bar of bars) bar.content = color;
}
