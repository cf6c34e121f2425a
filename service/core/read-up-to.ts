/** What comes from outside may have no end: null when it is longer than that. */
export async function readUpTo(
  most: number,
  body: ReadableStream<Uint8Array>,
): Promise<Buffer | null> {
  const parts: Uint8Array[] = [];
  let size = 0;
  for await (const part of body as unknown as AsyncIterable<Uint8Array>) {
    size += part.length;
    if (size > most) return null;
    parts.push(part);
  }
  return Buffer.concat(parts);
}
