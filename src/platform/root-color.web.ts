/** What shows behind the app's pages, such as when one is pulled beyond its end. */
export const setRootColor = (color: string): void =>
  void (document.body.style.backgroundColor = color);
