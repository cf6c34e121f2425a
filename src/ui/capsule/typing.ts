const isInsidePair = (text: string, at: number) =>
  /[\uD800-\uDBFF]/.test(text.charAt(at - 1)) && /[\uDC00-\uDFFF]/.test(text.charAt(at));

/** How much of their beginning two texts share; an emoji is shared whole or not at all. */
export function sharedPrefix(a: string, b: string): number {
  let length = 0;
  while (length < a.length && length < b.length && a[length] === b[length]) length += 1;
  return isInsidePair(a, length) || isInsidePair(b, length) ? length - 1 : length;
}

export const isDeleting = (shown: string, target: string) =>
  shown.length > sharedPrefix(shown, target);

/** The text after one more step: letters that differ are deleted first, then the rest is typed. */
export function nextTyped(shown: string, target: string): string {
  if (isDeleting(shown, target)) {
    const end = shown.length - 1;
    return shown.slice(0, isInsidePair(shown, end) ? end - 1 : end);
  }
  const end = shown.length + 1;
  return target.slice(0, isInsidePair(target, end) ? end + 1 : end);
}
