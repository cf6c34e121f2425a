import { type AuthConfig, type AuthResult, type CodeAnswer } from '@/api/wire/auth';
import { normAccount } from '@/lib/account-text';

import { announcedContent } from '../content/routes';
import { mayAttempt, takeAttemptBack } from '../core/attempts';
import { type Callers } from '../core/callers';
import { type Fields } from '../core/fields';
import { networkOf } from '../core/network-of';
import { Refusal } from '../core/refusal';
import { type Ask, type Device } from '../core/routes';
import { hashPassword, passwordMatches } from '../core/secrets';
import { newId, type Service } from '../core/service';
import { isUsedIn, openSession, renewToken } from '../core/sessions';
import {
  absorbedBy,
  familiesOf,
  findByCode,
  getFamily,
  inviteByCode,
  isLastCopy,
  joinByCode,
  ownFamily,
} from '../family/families';
import { checkCode, sendCode, spendCode, takesCodes } from './codes';

const LOCK_MS = 15 * 60_000;
const TRIES_PER_ACCOUNT = 8;
const TRIES_PER_ADDRESS = 40;
const DAY_MS = 86_400_000;
/**
 * New accounts a day from one network. That many may be needed when a school invites its parents to
 * an evening with the app.
 */
const ACCOUNTS_PER_ADDRESS = 100;
const AGREEMENT_VERSION = '2026-11-05';

export type User = {
  id: string;
  phone: string | null;
  email: string | null;
  password: string | null;
  display_name: string;
  avatar_url: string | null;
  name_public: number;
  child_id: string | null;
  family_id: string | null;
  deactivated_at: number | null;
};

export function readPhone(body: Fields): string {
  const phone = body.text('phone', 20);
  if (!/^1[3-9]\d{9}$/.test(phone)) throw new Refusal(400, 'identifier_required');
  return phone;
}

/** Each address is stored and looked for in this form. */
const plainAccount = (text: string) => normAccount(text).toLowerCase();

export function readEmail(text: string): string {
  const email = plainAccount(text);
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email) || email.length > 255) {
    throw new Refusal(400, 'email_invalid');
  }
  return email;
}

/** The e-mail address or phone number that somebody signs in with. */
const readAccount = (body: Fields) => plainAccount(body.required('account', 255));

/**
 * Earlier versions kept unseen signs and full stops that somebody had pasted along with an address.
 * Signing in leaves them out, and wouldn't find those accounts.
 */
export function cleanAddresses({ db }: Service): void {
  const unclean = `SELECT id, email FROM users
    WHERE email GLOB '*[^!-~]*' OR email GLOB '*[.,;:!?]'`;
  for (const { id, email } of db.all<{ id: string; email: string }>(unclean)) {
    db.run('UPDATE OR IGNORE users SET email = ? WHERE id = ?', plainAccount(email), id);
  }
}

function checkNewPassword(password: string): void {
  if (password.length < 8) throw new Refusal(400, 'password_too_short', { min: 8 });
  if (password.length > 64) throw new Refusal(400, 'password_too_long', { max: 64 });
  const missing = [
    /[A-Z]/.test(password) ? null : 'upper',
    /[a-z]/.test(password) ? null : 'lower',
    /\d/.test(password) ? null : 'digit',
  ].filter(Boolean);
  if (missing.length) throw new Refusal(400, 'password_weak', { missing });
}

export const findUser = ({ db }: Service, account: string) =>
  db.get<User>('SELECT * FROM users WHERE phone = ? OR email = ?', account, account);

/**
 * Refuses a closed account. Called only after the right password or code, so that strangers don't
 * learn who had an account.
 */
function checkOpen({ deactivated_at }: User): void {
  if (!deactivated_at) return;
  throw new Refusal(403, 'account_deactivated');
}

type From = Pick<Ask, 'body' | 'device' | 'lang'>;

/**
 * Opens a session, and returns the answer to a sign-in. The session is for the family whose data
 * the phone still has, since some of it may not have been sent yet. Failing that, it is for the
 * family that the user last worked in.
 */
function signedIn(service: Service, userId: string, { body, device, lang }: From): AuthResult {
  const families = familiesOf(service, userId);
  const user = service.db.get<User>('SELECT * FROM users WHERE id = ?', userId)!;
  const held = getFamily(service, body.text('held_family', 64));
  const kept = held?.merged_into ?? held?.id;
  const family =
    families.find(({ id, status }) => id === kept && status === 'active') ??
    families.find(({ id }) => id === user.family_id) ??
    families[0] ??
    ownFamily(service, userId, lang);
  service.db.run('UPDATE users SET family_id = ? WHERE id = ?', family.id, userId);
  const isNew = isUnheard(service, user);
  return {
    token: openSession(service, userId, family.id, device),
    user_id: userId,
    family_id: family.id,
    membership_status: 'status' in family ? family.status : 'active',
    child_id: null,
    is_new: isNew,
    joined_family: isNew && 'role' in family && family.role !== 'owner',
    absorbed_families: absorbedBy(service, family.id),
    is_last_copy: isLastCopy(service, body),
  };
}

/**
 * Whether an account without a nickname has never been used since its sign-up, probably because the
 * answer was lost. Then the app still has to welcome a new user.
 */
const isUnheard = ({ db }: Service, { id, display_name }: User): boolean =>
  !display_name &&
  db.get<{ used: number }>(
    'SELECT MAX(last_seen_at > created_at) AS used FROM sessions WHERE user_id = ?',
    id,
  )?.used === 0;

/**
 * Whether the service has a user who could invite others. Closed accounts don't count, and neither
 * does the sample family, which has no e-mail addresses.
 */
const isLivedIn = ({ db }: Service): boolean =>
  Boolean(db.get('SELECT 1 FROM users WHERE email IS NOT NULL AND deactivated_at IS NULL'));

type NewUser = { phone?: string; email?: string; password?: string };

function signUp(service: Service, who: NewUser, ask: Ask): AuthResult {
  const { body } = ask;
  const invite = body.text('invite_code', 8);
  const name = body.text('display_name', 200);
  if (name.length > 24) throw new Refusal(400, 'display_name_too_long', { max: 24 });
  if (invite) findByCode(service, invite);
  else if (!service.signUpOpen && isLivedIn(service)) {
    throw new Refusal(403, 'registration_closed');
  }
  const opened = `sign-up-from:${networkOf(ask.device.ip)}`;
  if (!mayAttempt(service, opened, ACCOUNTS_PER_ADDRESS, DAY_MS)) {
    throw new Refusal(429, 'too_many_accounts');
  }
  const id = newId(service);
  service.db.run(
    `INSERT INTO users (id, phone, email, password, display_name, agreement_version, created_at)
     VALUES (?, ?, ?, ?, ?, ?, ?)`,
    id,
    who.phone ?? null,
    who.email ?? null,
    who.password ?? null,
    name,
    body.textOrNull('agreement_version', 40),
    service.now(),
  );
  if (invite) joinByCode(service, id, invite);
  return { ...signedIn(service, id, ask), is_new: true, joined_family: Boolean(invite) };
}

/**
 * Counts an attempt to sign in, and refuses it after too many with this account or from this
 * network. Returns the function that takes the attempt back, for when the password was right.
 */
function guess(service: Service, account: string, { ip }: Device): () => void {
  const minutes = LOCK_MS / 60_000;
  const network = networkOf(ip);
  const byAddress = `login-from:${network}`;
  // Where the account has been used before, attempts are counted on their own, so that strangers
  // elsewhere can't lock it there. The two keys begin differently, so that strangers can't reach
  // that count by adding the network to the account's name.
  const isHome = isUsedIn(service, account, ip);
  const byAccount = isHome ? `login-at:${network}:${account}` : `login:${account}`;
  // The network's limit is checked first. Otherwise a network that has used it up could go on
  // locking accounts.
  if (!mayAttempt(service, byAddress, TRIES_PER_ADDRESS, LOCK_MS)) {
    throw new Refusal(429, 'login_ip_throttled', { minutes });
  }
  if (!mayAttempt(service, byAccount, TRIES_PER_ACCOUNT, LOCK_MS)) {
    throw new Refusal(429, 'login_locked', { minutes });
  }
  return () => [byAccount, byAddress].forEach((key) => takeAttemptBack(service, key));
}

export function signInRoutes({ open, session, belonging }: Callers, service: Service): void {
  const { db, dev } = service;
  const sendsMail = () => takesCodes(service, '@');

  open.get<AuthConfig>('/auth/config', () => ({
    sms_enabled: dev,
    require_phone_on_register: false,
    register_verify: sendsMail(),
    agreement_version: AGREEMENT_VERSION,
    terms_url: '',
    privacy_url: '',
    email_reset_enabled: sendsMail(),
    // No team sits behind this service, so there is nobody to write to.
    contact: null,
    app_content: announcedContent(),
  }));

  open.post<CodeAnswer>('/auth/sms/code', ({ who, body, ...from }) => {
    const phone = readPhone(body);
    if (body.text('purpose') !== 'bind') return sendCode(service, phone, 'login', from);
    if (!who) throw new Refusal(401, 'auth_missing');
    if (findUser(service, phone)) throw new Refusal(409, 'phone_taken');
    return sendCode(service, phone, 'bind', from);
  });

  open.post<AuthResult>('/auth/sms/login', (ask) => {
    const phone = readPhone(ask.body);
    checkCode(service, phone, 'login', ask.body.text('code', 12));
    const answer = db.transaction(() => {
      const user = findUser(service, phone);
      if (user) checkOpen(user);
      if (user) inviteByCode(service, user.id, ask.body.text('invite_code', 8));
      return user ? signedIn(service, user.id, ask) : signUp(service, { phone }, ask);
    });
    spendCode(service, phone, 'login');
    return answer;
  });

  open.post<AuthResult>('/auth/login', async ({ body, device, lang }) => {
    const account = readAccount(body);
    const password = body.raw('password');
    const takeBack = guess(service, account, device);
    const stored = findUser(service, account)?.password ?? null;
    const right =
      typeof password === 'string' &&
      (await passwordMatches(password.slice(0, 200), stored, device.ip));
    // The password may have been replaced while this one was checked.
    const user = findUser(service, account);
    if (!right || user?.password !== stored) throw new Refusal(400, 'login_wrong');
    takeBack();
    checkOpen(user);
    return db.transaction(() => signedIn(service, user.id, { body, device, lang }));
  });

  open.post<CodeAnswer>('/auth/register/code', ({ body, ...from }) =>
    sendCode(service, readEmail(body.required('email', 255)), 'register', from),
  );

  open.post<AuthResult>('/auth/register', async (ask) => {
    const email = readEmail(ask.body.required('email', 255));
    const plain = String(ask.body.raw('password') ?? '');
    checkNewPassword(plain);
    const password = await hashPassword(plain, ask.device.ip);
    const isTaken = Boolean(findUser(service, email));
    // The code is checked before the address, so that strangers don't learn who has an account.
    if (sendsMail()) {
      checkCode(service, email, 'register', ask.body.text('code', 12), { again: isTaken });
    }
    if (isTaken) throw new Refusal(409, 'email_taken');
    const answer = db.transaction(() => signUp(service, { email, password }, ask));
    spendCode(service, email, 'register');
    return answer;
  });

  open.post<CodeAnswer>('/auth/reset/code', async ({ body, ...from }) => {
    const account = readAccount(body);
    // A code is sent even if no such account exists, so that strangers don't learn who has one.
    const answer = await sendCode(service, account, 'reset', from);
    return findUser(service, account) ? answer : { resend_after: answer.resend_after };
  });

  open.post<AuthResult>('/auth/reset/confirm', async ({ body, device, lang }) => {
    const account = readAccount(body);
    const plain = String(body.raw('new_password') ?? '');
    checkNewPassword(plain);
    const password = await hashPassword(plain, device.ip);
    checkCode(service, account, 'reset', body.text('code', 12), { ip: device.ip });
    const answer = db.transaction(() => {
      const user = findUser(service, account);
      if (!user) throw new Refusal(404, 'account_not_found');
      checkOpen(user);
      db.run('UPDATE users SET password = ? WHERE id = ?', password, user.id);
      db.run('UPDATE sessions SET revoked_at = ? WHERE user_id = ?', service.now(), user.id);
      return signedIn(service, user.id, { body, device, lang });
    });
    spendCode(service, account, 'reset');
    return answer;
  });

  belonging.post<{ token: string }>('/auth/renew', ({ who, device }) => ({
    token: renewToken(service, who, device),
  }));

  session.post('/auth/logout', ({ who }) => {
    db.run('UPDATE sessions SET revoked_at = ? WHERE id = ?', service.now(), who.id);
  });
}
