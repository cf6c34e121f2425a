/** Reads a body from outside, which may never end. Null when it is longer than `most` bytes. */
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
