import { createHash, createHmac, randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

import { fairTurns } from './fair-turns';
import { networkOf } from './network-of';

const stretch = promisify<string, Buffer, number, Buffer>(scrypt);
const inTurn = fairTurns();
/**
 * Each password keeps a processor core busy for a moment, and anybody may send one. So they are
 * hashed one at a time, and networks take turns.
 */
const derive = (password: string, salt: Buffer, ip: string) =>
  inTurn(networkOf(ip), () => stretch(password, salt, 32));

/** Tokens are long and random, so a plain hash is enough to keep them out of the database. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('hex');

/**
 * Codes are short and would be guessed from a plain hash. Their key lives as long as the process:
 * after a restart people ask for a new code.
 */
const codeKey = randomBytes(32);
export const hashCode = (code: string) => createHmac('sha256', codeKey).update(code).digest('hex');

export async function hashPassword(password: string, ip: string): Promise<string> {
  const salt = randomBytes(16);
  const hash = await derive(password, salt, ip);
  return `${salt.toString('hex')}:${hash.toString('hex')}`;
}

/** Takes as long for an account that doesn't exist, so that nobody learns which ones do. */
export async function passwordMatches(
  password: string,
  stored: string | null,
  ip: string,
): Promise<boolean> {
  const [salt, hash] = (stored ?? `${'0'.repeat(32)}:${'0'.repeat(64)}`).split(':');
  const found = await derive(password, Buffer.from(salt, 'hex'), ip);
  return timingSafeEqual(found, Buffer.from(hash, 'hex')) && stored !== null;
}
