/** Whether everything that scrolls between the two is at its top. What stands outside of `within` is not. */
export function isAtTop(from: EventTarget | null, within: EventTarget): boolean {
  let at = from as Element | null;
  while (at && at !== within && at.scrollTop <= 0) at = at.parentElement;
  return at === within;
}
