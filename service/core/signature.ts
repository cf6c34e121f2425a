/*
 * Signs texts with an HMAC key kept in the database, so signatures still hold after a restart. The
 * first call that needs the key creates it in `settings`, so that table has to exist by then.
 * Checking computes the signature anew and compares.
 */
import { createHmac, timingSafeEqual } from 'node:crypto';

import { type Service } from './service';

export const SETTINGS_SCHEMA = `
CREATE TABLE IF NOT EXISTS settings (key TEXT PRIMARY KEY, value TEXT NOT NULL);
`;

function key({ db, random }: Service): string {
  const row = db.get<{ value: string }>(`SELECT value FROM settings WHERE key = 'share_key'`);
  if (row) return row.value;
  const value = Buffer.from(random(32)).toString('hex');
  db.run(`INSERT INTO settings (key, value) VALUES ('share_key', ?)`, value);
  return value;
}

/** Signs a text, so that the service can tell later that the text is its own. */
export const sign = (service: Service, text: string): string =>
  createHmac('sha256', key(service)).update(text).digest('base64url').slice(0, 16);

export function isSigned(service: Service, text: string, signature: string): boolean {
  const [right, given] = [sign(service, text), signature].map((one) => Buffer.from(one));
  // `timingSafeEqual` throws on buffers of different length, so the lengths are compared first.
  return right.length === given.length && timingSafeEqual(right, given);
}
