export function pageAddress(): string {
  const { pathname, search, hash } = window.location;
  return pathname + search + hash;
}
