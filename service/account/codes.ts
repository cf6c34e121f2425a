import { type CodeAnswer } from '@/api/wire/auth';

import { countAttempts, noteAttempt } from '../core/attempts';
import { Refusal } from '../core/refusal';
import { hashCode } from '../core/secrets';
import { randomText, type Service } from '../core/service';

export type CodePurpose = 'login' | 'register' | 'reset' | 'bind' | 'confirm';

const RESEND_AFTER_S = 60;
const VALID_MS = 10 * 60_000;
const MAX_TRIES = 5;
const PER_DAY = 30;
const DAY_MS = 86_400_000;

type Code = { code: string; sent_at: number; tries: number; used: number };

/** Sends a code to a phone number or an e-mail address. */
export function sendCode(service: Service, address: string, purpose: CodePurpose): CodeAnswer {
  const { db, dev } = service;
  const now = service.now();
  if (!dev) {
    const isEmail = address.includes('@');
    throw new Refusal(503, isEmail ? 'export_mail_unavailable' : 'code_channel_invalid');
  }

  const last = db.get<Code>(
    'SELECT * FROM codes WHERE address = ? AND purpose = ?',
    address,
    purpose,
  );
  const wait = last ? Math.ceil((last.sent_at + RESEND_AFTER_S * 1000 - now) / 1000) : 0;
  if (last && !last.used && wait > 0) throw new Refusal(429, 'code_resend_wait', { seconds: wait });
  const sent = countAttempts(service, `code:${address}`, DAY_MS);
  if (sent >= PER_DAY) throw new Refusal(429, 'code_daily_limit');

  const code = randomText(service, 6, '0123456789');
  db.transaction(() => {
    noteAttempt(service, `code:${address}`);
    db.run(
      'INSERT OR REPLACE INTO codes (address, purpose, code, sent_at) VALUES (?, ?, ?, ?)',
      address,
      purpose,
      hashCode(code),
      now,
    );
  });
  return { resend_after: RESEND_AFTER_S, dev_code: code };
}

/**
 * Says why a code doesn't count. It stays good until `spendCode`, so that a sign-up that fails for
 * another reason needs no second message.
 */
export function checkCode(service: Service, address: string, purpose: CodePurpose, code: string) {
  const { db } = service;
  if (!code) throw new Refusal(400, 'code_required');
  const sent = db.get<Code>(
    'SELECT * FROM codes WHERE address = ? AND purpose = ?',
    address,
    purpose,
  );
  if (!sent) throw new Refusal(400, 'code_not_requested');
  if (sent.used) throw new Refusal(400, 'code_used');
  if (service.now() - sent.sent_at > VALID_MS) throw new Refusal(400, 'code_expired');
  if (sent.tries >= MAX_TRIES) throw new Refusal(429, 'code_too_many_attempts');
  if (sent.code === hashCode(code)) return;
  db.run('UPDATE codes SET tries = tries + 1 WHERE address = ? AND purpose = ?', address, purpose);
  throw new Refusal(400, 'code_wrong');
}

export function spendCode({ db }: Service, address: string, purpose: CodePurpose): void {
  db.run('UPDATE codes SET used = 1 WHERE address = ? AND purpose = ?', address, purpose);
}
