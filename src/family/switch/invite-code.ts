/** The invite code that a scanned QR code holds: in a link, or the bare eight characters. */
export function inviteCodeIn(text: string): string | null {
  const linked = /[?&](?:code|c)=([a-z0-9]{4,12})/i.exec(text)?.[1];
  const code = linked ?? /^\s*([a-z0-9]{8})\s*$/i.exec(text)?.[1];
  return code?.toUpperCase() ?? null;
}
