/** Waits for all promises in an object at once, and returns their results under the same names. */
export async function allOf<P extends object>(
  parts: P,
): Promise<{ [K in keyof P]: Awaited<P[K]> }> {
  const entries = Object.entries(parts).map(async ([name, part]) => [name, await part] as const);
  return Object.fromEntries(await Promise.all(entries)) as { [K in keyof P]: Awaited<P[K]> };
}
