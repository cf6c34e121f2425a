/*
 * Shows and ends the sessions of an account, and links a phone number or e-mail address to it.
 * Linking takes two proofs. First, `/auth/reauth` confirms the session by password or by a code to
 * an address the account already has; `mustBeFresh` then lets it through for ten minutes. Second,
 * a code with the purpose `bind` shows that the new address can be reached, and `bind` stores it.
 * Codes are kept by purpose and address, so one for confirming can't link anything.
 */
import { type CodeAnswer, type LoginSession, type ReauthState } from '@/api/wire/auth';

import { mayAttempt, takeAttemptBack } from '../core/attempts';
import { type Callers, type Member } from '../core/callers';
import { addNews } from '../core/news';
import { missing, Refusal } from '../core/refusal';
import { type Device } from '../core/routes';
import { passwordMatches } from '../core/secrets';
import { localTime, type Service } from '../core/service';
import { maskEmail, maskPhone } from '../family/snapshot';
import { checkCode, sendCode, spendCode, takesCodes } from './codes';
import { findUser, readEmail, readPhone, type User } from './sign-in';

const FRESH_MS = 10 * 60_000;
const TRIES = 8;
const CHANNELS = ['password', 'sms', 'email'] as const;

const emailTaken = ({ deactivated_at }: User) =>
  deactivated_at ? 'email_held_by_deactivated' : 'email_bound_elsewhere';

type SessionRow = {
  id: string;
  device: string;
  platform: string;
  app_version: string;
  ip: string;
  created_at: number;
  last_seen_at: number;
};

/**
 * The devices on which an account is signed in, and the phone number and e-mail address that it
 * signs in with. Linking one of these again is no error: the first answer may have been lost.
 */
export function securityRoutes({ account }: Callers, service: Service): void {
  const { db, now } = service;
  const userOf = (who: Member) => db.get<User>('SELECT * FROM users WHERE id = ?', who.userId)!;

  const confirmation = (who: Member): ReauthState => {
    const { password, phone, email } = userOf(who);
    // `password` is the stored hash and only tells whether there is one; just the names of the
    // channels may leave here. Without `dev`, a phone number takes no codes, so `sms` is then
    // missing from the channels although `targets` still has the masked number.
    const ways = {
      password,
      sms: phone && takesCodes(service, phone),
      email: email && takesCodes(service, email),
    };
    return {
      fresh: who.confirmedAt !== null && now() - who.confirmedAt < FRESH_MS,
      channels: CHANNELS.filter((channel) => ways[channel]),
      targets: {
        ...(phone && { sms: maskPhone(phone) }),
        ...(email && { email: maskEmail(email) }),
      },
    };
  };
  const mustBeFresh = (who: Member) => {
    const { fresh, ...ways } = confirmation(who);
    // The refusal carries the channels and masked targets, so the app can offer them without
    // asking again.
    if (!fresh) throw new Refusal(403, 'reauth_required', ways);
  };
  // The address comes from the account and not from the request, so a code for confirming can't be
  // sent elsewhere. An unknown channel is refused like one without an address.
  const addressFor = (who: Member, channel: string): string => {
    const { phone, email } = userOf(who);
    const address = channel === 'sms' ? phone : channel === 'email' ? email : null;
    if (!address) throw new Refusal(400, 'reauth_channel_unavailable');
    return address;
  };

  account.get<{ sessions: LoginSession[] }>('/auth/sessions', ({ who }) => {
    const ago = (at: number) => Math.floor((now() - at) / 1000);
    const rows = db.all<SessionRow>(
      `SELECT * FROM sessions WHERE user_id = ? AND revoked_at IS NULL
       ORDER BY id = ? DESC, last_seen_at DESC`,
      who.userId,
      who.id,
    );
    // The query selects whole rows, so at runtime `times` also holds the token's hash and the
    // other columns. Name each field that goes out, and never spread `times` into the answer.
    return {
      sessions: rows.map(({ id, device, platform, app_version, ip, ...times }) => ({
        id,
        device,
        platform,
        app_version,
        ip,
        current: id === who.id,
        last_seen_at: localTime(times.last_seen_at),
        last_seen_ago_s: ago(times.last_seen_at),
        created_at: localTime(times.created_at),
        created_ago_s: ago(times.created_at),
      })),
    };
  });

  account.post('/auth/sessions/:id/revoke', ({ who, param }) => {
    // With somebody else's session, no row matches, and the answer is the same as for an id that
    // doesn't exist. Ending one's own session twice is no error.
    const sql = 'UPDATE sessions SET revoked_at = ? WHERE id = ? AND user_id = ?';
    if (!db.run(sql, now(), param('id'), who.userId)) throw missing('session_not_found');
  });

  account.post<{ revoked: number }>('/auth/sessions/revoke-others', ({ who }) => ({
    revoked: db.run(
      'UPDATE sessions SET revoked_at = ? WHERE user_id = ? AND id <> ? AND revoked_at IS NULL',
      now(),
      who.userId,
      who.id,
    ),
  }));

  account.get<ReauthState>('/auth/reauth', ({ who }) => confirmation(who));

  account.post<CodeAnswer>('/auth/reauth/code', ({ who, body, ...from }) =>
    sendCode(service, addressFor(who, body.text('channel')), 'confirm', from),
  );

  account.post('/auth/reauth', async ({ who, body, device }) => {
    const password = body.raw('password');
    if (typeof password === 'string') {
      const key = `confirm:${who.userId}`;
      // The attempt is counted before the password is compared. That comparison is awaited, so
      // requests sent side by side could otherwise all pass before the first one counted. A right
      // password gives its attempt back.
      if (!mayAttempt(service, key, TRIES, FRESH_MS)) {
        throw new Refusal(429, 'login_locked', { minutes: FRESH_MS / 60_000 });
      }
      if (!(await passwordMatches(password.slice(0, 200), userOf(who).password, device.ip))) {
        throw new Refusal(400, 'reauth_password_wrong');
      }
      takeAttemptBack(service, key);
    } else {
      if (!body.has('code')) throw new Refusal(400, 'reauth_proof_required');
      const address = addressFor(who, body.text('channel'));
      checkCode(service, address, 'confirm', body.text('code', 12));
      spendCode(service, address, 'confirm');
    }
    // Confirms only this session; the account's other devices must prove themselves on their own.
    db.run('UPDATE sessions SET confirmed_at = ? WHERE id = ?', now(), who.id);
  });

  const bind = (who: Member, column: 'phone' | 'email', address: string, { name }: Device) => {
    // Comes after `checkCode` in both callers, so only somebody who can read the mail or message
    // learns that the address is taken, or that a closed account holds it.
    const holder = findUser(service, address);
    if (holder) throw new Refusal(409, column === 'phone' ? 'phone_taken' : emailTaken(holder));
    db.transaction(() => {
      // `column` goes into the SQL as text, so it must stay one of the two fixed names and never
      // come from a request.
      db.run(`UPDATE users SET ${column} = ? WHERE id = ?`, address, who.userId);
      const masked = column === 'phone' ? maskPhone(address) : maskEmail(address);
      const change = { kind: column, masked, device: name };
      addNews(service, { user: who.userId }, 'credential_changes', change);
    });
    spendCode(service, address, 'bind');
    return { [column]: address };
  };

  account.post<CodeAnswer>('/auth/email/code', ({ who, body, ...from }) => {
    mustBeFresh(who);
    return sendCode(service, readEmail(body.required('email', 255)), 'bind', from);
  });

  account.post<{ email?: string }>('/auth/bind-email', ({ who, body, device }) => {
    mustBeFresh(who);
    const email = readEmail(body.required('email', 255));
    // A repeated request ends here. Its code was spent the first time, and `checkCode` would
    // refuse it as used.
    if (userOf(who).email === email) return { email };
    checkCode(service, email, 'bind', body.text('code', 12));
    return bind(who, 'email', email, device);
  });

  account.post<{ phone?: string }>('/auth/bind-phone', ({ who, body, device }) => {
    mustBeFresh(who);
    const phone = readPhone(body);
    if (userOf(who).phone === phone) return { phone };
    checkCode(service, phone, 'bind', body.text('code', 12));
    return bind(who, 'phone', phone, device);
  });
}
