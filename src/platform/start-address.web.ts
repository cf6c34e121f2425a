/** The browser's router takes the page's address as it stands, so it is corrected beforehand. */
export function redirectStart(redirect: (path: string) => string): void {
  const { pathname, search, hash } = window.location;
  const address = pathname + search + hash;
  const wanted = redirect(address);
  if (wanted !== address) window.history.replaceState(null, '', wanted);
}
