/**
 * Converts between bytes and base64 text. Reading gathers six bits for each sign until a byte is
 * full; writing turns three bytes into four signs, then swaps the surplus at the end for padding.
 */
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
const VALUES = new Map([...ALPHABET].map((sign, value) => [sign.charCodeAt(0), value]));

/** Whatever is no sign of base64, such as a line break, is passed over. */
export function base64ToBytes(text: string): Uint8Array {
  const bytes = new Uint8Array(Math.ceil((text.length * 3) / 4));
  let length = 0;
  let bits = 0;
  let held = 0;
  for (let at = 0; at < text.length; at++) {
    const value = VALUES.get(text.charCodeAt(at));
    if (value === undefined) continue;
    // At most 6 bits wait when 6 more come in, so 16 are enough.
    held = ((held << 6) | value) & 0xffff;
    bits += 6;
    if (bits < 8) continue;
    bits -= 8;
    bytes[length++] = (held >> bits) & 255;
  }
  return bytes.slice(0, length);
}

/** Longer lists of arguments are more than an engine takes. */
const CHUNK = 8190;

export function bytesToBase64(bytes: Uint8Array): string {
  const parts: string[] = [];
  // 8190 divides by 3, so only the last chunk can end in an incomplete group.
  for (let start = 0; start < bytes.length; start += CHUNK) {
    const chunk = bytes.subarray(start, start + CHUNK);
    const signs = new Uint8Array(Math.ceil(chunk.length / 3) * 4);
    for (let at = 0, to = 0; at < chunk.length; at += 3) {
      const [a, b = 0, c = 0] = [chunk[at], chunk[at + 1], chunk[at + 2]];
      const value = (a << 16) | (b << 8) | c;
      for (let shift = 18; shift >= 0; shift -= 6)
        signs[to++] = ALPHABET.charCodeAt((value >> shift) & 63);
    }
    parts.push(String.fromCharCode(...signs));
  }
  // With 4 bytes, 2 are missing to a full group: of the 8 signs, the last 2 become "==".
  const missing = (3 - (bytes.length % 3)) % 3;
  const text = parts.join('');
  return text.slice(0, text.length - missing) + '='.repeat(missing);
}
