/** The invite code that a scanned QR code holds: in a link, or the bare eight characters. */
export function inviteCodeIn(text: string): string | null {
  const linked = /[?&](?:code|c)=([a-z0-9]{4,12})/i.exec(text)?.[1];
  const code = linked ?? /^\s*([a-z0-9]{8})\s*$/i.exec(text)?.[1];
  return code?.toUpperCase() ?? null;
}

const LENGTH = 8;

/** What a field for the code keeps: of a pasted invitation the code alone. */
export function typedInvite(text: string): string {
  const plain = text.normalize('NFKC');
  const signs = plain.replace(/[^a-z0-9]/gi, '');
  if (signs.length <= LENGTH) return signs;
  return inviteCodeIn(plain) ?? /\b[A-Z0-9]{8}\b/.exec(plain)?.[0] ?? signs.slice(0, LENGTH);
}
