/** The invite code that a scanned QR code holds: in a link, or the bare eight characters. */
export function inviteCodeIn(text: string): string | null {
  const linked = /[?&](?:code|c)=([a-z0-9]{4,12})/i.exec(text)?.[1];
  const code = linked ?? /^\s*([a-z0-9]{8})\s*$/i.exec(text)?.[1];
  return code?.toUpperCase() ?? null;
}

const LENGTH = 8;

/** The code alone, as it is sent. */
export const plainInvite = (text: string): string =>
  text.normalize('NFKC').replace(/[^a-z0-9]/gi, '');

/** A keyboard that composes shows its letters as `k'x'p` until they are chosen. */
const COMPOSING = /['’\s]/g;

/**
 * What a field for the code keeps: of a pasted invitation the code alone. What is typed stays as it is: such
 * a keyboard writes its letters once more into a field that changes under them.
 */
export function typedInvite(text: string): string {
  if (text.replace(COMPOSING, '').length <= LENGTH) return text;
  const signs = plainInvite(text);
  if (signs.length <= LENGTH) return signs;
  const plain = text.normalize('NFKC');
  return inviteCodeIn(plain) ?? /\b[A-Z0-9]{8}\b/.exec(plain)?.[0] ?? signs.slice(0, LENGTH);
}
