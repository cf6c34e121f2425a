/** The same set with the item in it, or without it when it was there. */
export function toggled<T>(items: Iterable<T> | null, item: T): ReadonlySet<T> {
  const next = new Set(items);
  if (!next.delete(item)) next.add(item);
  return next;
}
