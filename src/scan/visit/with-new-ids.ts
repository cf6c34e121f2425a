/**
 * The value with the ids that its books have now, however deep they stand. Parts that hold no
 * changed id stay the same objects, so that the page doesn't draw them again.
 */
export function withNewIds<T>(value: T, idNow: (id: string) => string): T {
  const all = (of: object, parts: unknown[], make: (parts: never[]) => unknown): unknown => {
    const next = parts.map(change);
    return next.every((part, at) => part === parts[at]) ? of : make(next as never[]);
  };
  const change = (part: unknown): unknown => {
    if (typeof part === 'string') return idNow(part);
    if (part instanceof Map) return all(part, [...part], (next) => new Map(next));
    if (part instanceof Set) return all(part, [...part], (next) => new Set(next));
    if (Array.isArray(part)) return all(part, part, (next) => next);
    if (!isPlain(part)) return part;
    const names = Object.keys(part);
    return all(part, Object.values(part), (next) =>
      Object.fromEntries(names.map((name, at) => [name, next[at]])),
    );
  };
  return change(value) as T;
}

const isPlain = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
