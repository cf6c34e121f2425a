/**
 * Whether `from` and all elements between it and `within` are scrolled to their top. False if
 * `from` isn't inside `within`.
 */
export function isAtTop(from: EventTarget | null, within: EventTarget): boolean {
  let at = from as Element | null;
  while (at && at !== within && at.scrollTop <= 0) at = at.parentElement;
  return at === within;
}
