import { type CodeAnswer } from '@/api/wire/auth';

import { mayAttempt } from '../core/attempts';
import { sendMail } from '../core/mail';
import { Refusal } from '../core/refusal';
import { type Ask } from '../core/routes';
import { randomText, type Service } from '../core/service';
import { isUsedIn } from '../core/sessions';

type CodePurpose = 'login' | 'register' | 'reset' | 'bind' | 'confirm';

const RESEND_AFTER_S = 60;
const VALID_MS = 10 * 60_000;
const MAX_TRIES = 5;
const PER_DAY = 30;
const DAY_MS = 86_400_000;

type Code = {
  text: string;
  sentAt: number;
  /** When it may be sent again: at once, as long as no mail has surely gone out. */
  nextAt: number;
  tries: number;
  used: boolean;
};

/**
 * The codes that each service has sent, by purpose and address. They are only kept in memory: after
 * a restart, people ask for a new one.
 */
const sentCodes = new WeakMap<Service, Map<string, Code>>();

function codesOf(service: Service): Map<string, Code> {
  const codes = sentCodes.get(service) ?? new Map<string, Code>();
  sentCodes.set(service, codes);
  return codes;
}

const keyOf = (address: string, purpose: CodePurpose) => `${purpose}:${address}`;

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
 * gets no second mail.
 */
const underWay = new Map<string, Promise<CodeAnswer>>();

/**
 * Sends a code to a phone number or an e-mail address. Whoever asks again gets the same code for as
 * long as it can be used: a mail may be late, and people type the code of the first one that comes.
 */
export function sendCode(
  service: Service,
  address: string,
  purpose: CodePurpose,
  from: From,
): Promise<CodeAnswer> {
  const key = keyOf(address, purpose);
  const sending =
    underWay.get(key) ??
    sendNow(service, address, purpose, from).finally(() => underWay.delete(key));
  underWay.set(key, sending);
  return sending;
}

async function sendNow(
  service: Service,
  address: string,
  purpose: CodePurpose,
  { lang, device }: From,
): Promise<CodeAnswer> {
  const { dev, now } = service;
  const isEmail = address.includes('@');
  if (!takesCodes(service, address)) {
    throw new Refusal(503, isEmail ? 'no_mail_server' : 'code_channel_invalid');
  }
  const codes = codesOf(service);
  // Somebody who types a code too late should still hear that it has expired.
  for (const [key, { sentAt }] of codes) if (now() - sentAt > DAY_MS) codes.delete(key);
  const last = codes.get(keyOf(address, purpose));
  const wait = last ? Math.ceil((last.nextAt - now()) / 1000) : 0;
  if (last && !last.used && wait > 0) throw new Refusal(429, 'code_resend_wait', { seconds: wait });

  const isOpen = last && !last.used && last.tries < MAX_TRIES && now() - last.sentAt <= VALID_MS;
  // While no mail gets through, nobody has to wait for the next code. If each code brought new tries,
  // strangers could guess without end. So new tries only come once a mail has surely gone out.
  const spent = last && !isOpen && !last.used && !last.nextAt ? last.tries : 0;
  const code = isOpen
    ? last
    : {
        text: randomText(service, 6, '0123456789'),
        sentAt: 0,
        nextAt: 0,
        tries: spent,
        used: false,
      };
  // The code is valid before it is sent: a mail may still arrive after its server was too slow, and
  // the user was told that it didn't go out.
  const keep = () => {
    code.sentAt = now();
    codes.set(keyOf(address, purpose), code);
  };
  if (isEmail && service.mail) {
    await sendMail(service, address, device, letterFor(code.text, lang), keep);
  } else if (mayAttempt(service, `code:${address}`, PER_DAY, DAY_MS)) keep();
  else throw new Refusal(429, 'code_daily_limit');
  code.nextAt = now() + RESEND_AFTER_S * 1000;
  code.tries -= spent;
  return { resend_after: RESEND_AFTER_S, ...(dev && { dev_code: code.text }) };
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
  if (!code) throw new Refusal(400, 'code_required');
  const sent = codesOf(service).get(keyOf(address, purpose));
  const isRight = sent?.text === code;
  const isOld = sent && service.now() - sent.sentAt > VALID_MS;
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
  sent.tries += 1;
  throw new Refusal(400, 'code_wrong');
}

/** To be called after the transaction. If that fails, the code must still be valid. */
export function spendCode(service: Service, address: string, purpose: CodePurpose): void {
  const sent = codesOf(service).get(keyOf(address, purpose));
  if (sent) sent.used = true;
}
