import { type CodeAnswer } from '@/api/wire/auth';

import { mayAttempt } from '../core/attempts';
import { sendMail } from '../core/mail';
import { Refusal } from '../core/refusal';
import { type Ask } from '../core/routes';
import { hashCode } from '../core/secrets';
import { randomText, type Service } from '../core/service';
import { isUsedIn } from '../core/sessions';

export type CodePurpose = 'login' | 'register' | 'reset' | 'bind' | 'confirm';

const RESEND_AFTER_S = 60;
const VALID_MS = 10 * 60_000;
const MAX_TRIES = 5;
const PER_DAY = 30;
const DAY_MS = 86_400_000;

type Code = { code: string; sent_at: number; tries: number; used: number };

/**
 * Whether a code can reach this phone number or e-mail address. With `dev`, it always can, since the
 * app gets it in the service's answer.
 */
export const takesCodes = ({ dev, mail }: Service, address: string): boolean =>
  dev || (mail !== null && address.includes('@'));

const letterFor = (code: string, lang: 'zh' | 'en') =>
  lang === 'zh'
    ? {
        subject: `蓝鹊小屋验证码 ${code}`,
        text: `你的验证码是 ${code}，十分钟内有效。\n\n如果不是你要的，不用理会这封邮件。`,
      }
    : {
        subject: `Your Wrenfold code ${code}`,
        text: `Your code is ${code}. It's good for ten minutes.\n\nIf you didn't ask for it, you can ignore this mail.`,
      };

type From = Pick<Ask, 'lang' | 'device'>;

/**
 * The codes that are being sent. A mail server may be slow, and somebody who asks again meanwhile
 * gets no second code.
 */
const underWay = new Map<string, Promise<CodeAnswer>>();

/**
 * Sends a code to a phone number or an e-mail address. An earlier code stays valid until the new one
 * has been sent.
 */
export function sendCode(
  service: Service,
  address: string,
  purpose: CodePurpose,
  from: From,
): Promise<CodeAnswer> {
  const key = `${purpose}:${address}`;
  const sending =
    underWay.get(key) ??
    sendNewCode(service, address, purpose, from).finally(() => underWay.delete(key));
  underWay.set(key, sending);
  return sending;
}

async function sendNewCode(
  service: Service,
  address: string,
  purpose: CodePurpose,
  { lang, device }: From,
): Promise<CodeAnswer> {
  const { db, dev, now } = service;
  const isEmail = address.includes('@');
  if (!takesCodes(service, address)) {
    throw new Refusal(503, isEmail ? 'no_mail_server' : 'code_channel_invalid');
  }
  const last = db.get<Code>(
    'SELECT * FROM codes WHERE address = ? AND purpose = ?',
    address,
    purpose,
  );
  const wait = last ? Math.ceil((last.sent_at + RESEND_AFTER_S * 1000 - now()) / 1000) : 0;
  if (last && !last.used && wait > 0) throw new Refusal(429, 'code_resend_wait', { seconds: wait });

  const code = randomText(service, 6, '0123456789');
  if (isEmail && service.mail) await sendMail(service, address, device, letterFor(code, lang));
  else if (!mayAttempt(service, `code:${address}`, PER_DAY, DAY_MS)) {
    throw new Refusal(429, 'code_daily_limit');
  }
  db.run(
    'INSERT OR REPLACE INTO codes (address, purpose, code, sent_at) VALUES (?, ?, ?, ?)',
    address,
    purpose,
    hashCode(code),
    now(),
  );
  return { resend_after: RESEND_AFTER_S, ...(dev && { dev_code: code }) };
}

/**
 * Throws a `Refusal` if a code isn't valid. A right one stays valid until `spendCode`, so that a
 * sign-up that fails for another reason needs no second code. With `again`, a spent code is valid,
 * too: the answer to the first request may have been lost.
 */
export function checkCode(
  service: Service,
  address: string,
  purpose: CodePurpose,
  code: string,
  { again = false, ip = '' } = {},
): void {
  const { db } = service;
  if (!code) throw new Refusal(400, 'code_required');
  const sent = db.get<Code>(
    'SELECT * FROM codes WHERE address = ? AND purpose = ?',
    address,
    purpose,
  );
  const isRight = sent?.code === hashCode(code);
  const isOld = sent && service.now() - sent.sent_at > VALID_MS;
  // Only somebody who has the right code hears that it is too old. Others hear that there is none,
  // so that they can't find out who has signed up.
  if (!sent || (isOld && !isRight)) throw new Refusal(400, 'code_not_requested');
  if (isOld) throw new Refusal(400, 'code_expired');
  // Wrong guesses by strangers use up the tries. In a network where the account has been used
  // before, more are allowed, so that its owner can still use the code.
  const most = isUsedIn(service, address, ip) ? 2 * MAX_TRIES : MAX_TRIES;
  if (sent.tries >= most) throw new Refusal(429, 'code_too_many_attempts');
  if (isRight && sent.used && !again) throw new Refusal(400, 'code_used');
  if (isRight) return;
  db.run('UPDATE codes SET tries = tries + 1 WHERE address = ? AND purpose = ?', address, purpose);
  throw new Refusal(400, 'code_wrong');
}

/**
 * Called at the start of the service. The key to the stored codes was lost with the process that
 * sent them, so even a right code would be called wrong.
 */
export const forgetCodes = ({ db }: Service) => db.run('DELETE FROM codes');

export function spendCode({ db }: Service, address: string, purpose: CodePurpose): void {
  db.run('UPDATE codes SET used = 1 WHERE address = ? AND purpose = ?', address, purpose);
}
