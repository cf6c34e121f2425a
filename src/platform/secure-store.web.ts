/*
 * Keeps secrets encrypted in the browser's database. Reading and writing share one AES key, made
 * at first need and stored beside the values.
 */
import { browserDelete, browserGet, browserPut } from './browser-db';

const KEY = 'key';
const ALGORITHM = 'AES-GCM';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

/**
 * The key that encrypts all secrets. The browser lets the app use it, but never read or export it.
 */
async function key(): Promise<CryptoKey> {
  const kept = await browserGet<CryptoKey>('secrets', KEY);
  if (kept) return kept;
  const made = await crypto.subtle.generateKey({ name: ALGORITHM, length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  await browserPut('secrets', KEY, made);
  return made;
}

export async function readSecret(name: string): Promise<string | null> {
  // The prefix keeps values apart from the key's own entry: a secret named "key" lies at
  // `value/key`.
  const sealed = await browserGet<Sealed>('secrets', `value/${name}`);
  if (!sealed) return null;
  const open = await crypto.subtle.decrypt(
    { name: ALGORITHM, iv: sealed.iv },
    await key(),
    sealed.data,
  );
  return new TextDecoder().decode(open);
}

export async function writeSecret(name: string, value: string | null): Promise<void> {
  if (value === null) return browserDelete('secrets', `value/${name}`);
  // AES-GCM must never use an IV twice with the same key, so each write draws a new one and stores
  // it for decryption.
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const data = await crypto.subtle.encrypt(
    { name: ALGORITHM, iv },
    await key(),
    new TextEncoder().encode(value),
  );
  await browserPut('secrets', `value/${name}`, { iv, data } satisfies Sealed);
}
