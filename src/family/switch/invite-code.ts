import { plainDigits } from '@/lib/digits';

/** The invite code that a scanned QR code holds: in a link, or the bare eight characters. */
export function inviteCodeIn(text: string): string | null {
  const linked = /[?&](?:code|c)=([a-z0-9]{4,12})/i.exec(text)?.[1];
  const code = linked ?? /^\s*([a-z0-9]{8})\s*$/i.exec(text)?.[1];
  return code?.toUpperCase() ?? null;
}

const LENGTH = 8;

/** The letters and digits of a typed code, without the signs and spaces between them. */
export const plainInvite = (text: string): string => plainDigits(text).replace(/[^a-z0-9]/gi, '');

/**
 * A keyboard that composes characters, such as a Chinese one, puts these signs between the typed
 * letters until the user has chosen a character: `k'x'p`.
 */
const COMPOSING = /['’\s]/g;

/**
 * What the field for the code keeps. Of a pasted invitation, that is the code alone. Typed text
 * stays as it is: if it changed, a keyboard that composes characters would write its letters a
 * second time.
 */
export function typedInvite(text: string): string {
  if (text.replace(COMPOSING, '').length <= LENGTH) return text;
  const signs = plainInvite(text);
  if (signs.length <= LENGTH) return signs;
  const plain = text.normalize('NFKC');
  return inviteCodeIn(plain) ?? /\b[A-Z0-9]{8}\b/.exec(plain)?.[0] ?? signs.slice(0, LENGTH);
}
