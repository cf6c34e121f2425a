import { type MembershipStatus } from '@/api/wire/auth';
import { type FamilyRole } from '@/api/wire/family';

import { isDiskFull } from './database';
import { networkOf } from './network-of';
import { Refusal, type RefusalCode } from './refusal';
import { type Device } from './routes';
import { hashToken } from './secrets';
import { newId, type Service } from './service';

const UNUSED_MS = 180 * 86_400_000;
/** No phone waits longer for an answer. */
const LONGEST_WAY_MS = 10 * 60_000;

export type Role = FamilyRole | 'child';

/** The caller of a request: a valid session, and the user's role in its family. */
export type Session = {
  id: string;
  /** The hash of the token that the request came with. */
  token: string;
  userId: string;
  familyId: string;
  /**
   * The family whose data the device holds. It differs from `familyId` while the device doesn't
   * know yet that its session has moved to another family.
   */
  heldFamilyId: string;
  /**
   * Whose turns and memory the requests take: the family's, or the user's own while they aren't
   * a member of it.
   */
  household: string;
  childId: string | null;
  confirmedAt: number | null;
  /** Null once the user no longer belongs to the family. */
  role: Role | null;
  status: MembershipStatus | null;
  perms: Record<string, boolean>;
};

type Row = {
  id: string;
  token_family: string;
  user_id: string;
  family_id: string;
  child_id: string | null;
  confirmed_at: number | null;
  created_at: number;
  last_seen_at: number;
  revoked_at: number | null;
  deactivated_at: number | null;
  role: Role | null;
  status: MembershipStatus | null;
  perms: string | null;
  child_deleted: number | null;
};

const newToken = ({ random }: Service) => Buffer.from(random(32)).toString('base64url');

const no = (code: RefusalCode) => new Refusal(401, code, {}, 'session');

export function openSession(
  service: Service,
  userId: string,
  familyId: string,
  device: Device,
  isConfirmed = true,
): string {
  const token = newToken(service);
  const now = service.now();
  service.db.run(
    `INSERT INTO sessions
       (id, token, user_id, family_id, device, platform, app_version, ip, opened_ip, created_at, last_seen_at, confirmed_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    newId(service),
    hashToken(token),
    userId,
    familyId,
    device.name,
    device.platform,
    device.version,
    device.ip,
    device.ip,
    now,
    now,
    isConfirmed ? now : null,
  );
  return token;
}

/**
 * Whether the account with this e-mail address or phone number has been used in the network of
 * this IP address.
 */
export function isUsedIn({ db }: Service, account: string, ip: string): boolean {
  // Both the first and the latest address of a session count: a phone that was signed in at home
  // may be used elsewhere by now.
  const sql = `SELECT ip, COALESCE(opened_ip, ip) AS opened_ip FROM sessions
    WHERE user_id = (SELECT id FROM users WHERE email = ?1 OR phone = ?1)`;
  const sessions = db.all<{ ip: string; opened_ip: string }>(sql, account.toLowerCase());
  const networks = sessions.flatMap((session) => [session.ip, session.opened_ip]).map(networkOf);
  return networks.includes(networkOf(ip));
}

/** The answer with the new token may never reach the phone, so the token before it stays valid. */
function replaceToken(service: Service, { id }: Pick<Session, 'id'>, familyId: string): string {
  const { db } = service;
  const token = newToken(service);
  db.run(
    `INSERT INTO earlier_tokens (token, session_id, family_id)
       SELECT token, id, family_id FROM sessions WHERE id = ?`,
    id,
  );
  const sql = 'UPDATE sessions SET token = ?, family_id = ? WHERE id = ?';
  db.run(sql, hashToken(token), familyId, id);
  return token;
}

/**
 * Whether another iPhone or iPad has taken the session over: one that is set up from a former one
 * gets all that the app has stored there. Only the app knows models, such as "iPhone 15 Pro". In a
 * browser, both are just called "iPhone" or "iPad", and may change that name by themselves. A new
 * model is called "iPhone19,1" until an update of the app knows its name.
 */
function isCopied({ db }: Service, { id }: Session, { name }: Device): boolean {
  const { device } = db.get<{ device: string }>('SELECT device FROM sessions WHERE id = ?', id)!;
  return /^iP(hone|ad) /.test(device) && /^iP(hone|ad)/.test(name) && name !== device;
}

/**
 * Gives a running session a new token. If the request came with the newest token so far, only
 * that token stays valid beside the new one. If it came with an older token, all stay valid: the
 * request may have been held up on its way, and the phone may have got a newer token since.
 *
 * A phone that has taken the session over from another one gets a session of its own. Otherwise
 * signing out on one of them would sign out both.
 */
export function renewToken(service: Service, session: Session, device: Device): string {
  if (isCopied(service, session, device)) {
    // If the answer to an earlier request was lost, its session is still unused.
    const opened = service.db.get<{ id: string }>(
      `SELECT id FROM sessions WHERE user_id = ? AND device = ? AND last_seen_at = created_at
         AND confirmed_at IS NULL AND revoked_at IS NULL`,
      ...[session.userId, device.name],
    );
    return opened
      ? replaceToken(service, opened, session.familyId)
      : openSession(service, session.userId, session.familyId, device, false);
  }
  // An update of the app or its browser may have changed what the device is called.
  service.db.run(
    'UPDATE sessions SET ip = ?, device = ?, platform = ?, app_version = ? WHERE id = ?',
    ...[device.ip, device.name, device.platform, device.version, session.id],
  );
  const newest = 'SELECT 1 FROM sessions WHERE id = ? AND token = ?';
  const isNewest = service.db.get(newest, session.id, session.token);
  const token = replaceToken(service, session, session.familyId);
  if (!isNewest) return token;
  // Soon after a change of family, no token ends: the answer to that change, with yet another new
  // token, may still be on its way.
  service.db.run(
    `DELETE FROM earlier_tokens WHERE session_id = ? AND token <> ?
       AND NOT EXISTS (SELECT 1 FROM sessions WHERE id = session_id AND moved_at > ?)`,
    ...[session.id, session.token, service.now() - LONGEST_WAY_MS],
  );
  return token;
}

/**
 * Moves a session to another family. A device that never gets this answer still holds the data of
 * the family before. With its old token, it may only sign out or ask where it belongs.
 */
export function moveSession(service: Service, session: Session, familyId: string): string {
  service.db.run('UPDATE sessions SET moved_at = ? WHERE id = ?', service.now(), session.id);
  return replaceToken(service, session, familyId);
}

export function findSession({ db, now }: Service, authorization: string | undefined): Session {
  const token = /^Bearer (\S+)$/.exec(authorization ?? '')?.[1];
  if (!token) throw no('auth_missing');
  const hash = hashToken(token);
  const row = db.get<Row>(
    `SELECT s.id, s.user_id, s.family_id, s.confirmed_at, s.created_at, s.last_seen_at, s.revoked_at,
            t.family_id AS token_family, u.child_id, u.deactivated_at, m.role, m.status, m.perms,
            c.deleted AS child_deleted
     FROM (SELECT id, family_id FROM sessions WHERE token = ?
           UNION ALL SELECT session_id, family_id FROM earlier_tokens WHERE token = ?) t
     JOIN sessions s ON s.id = t.id
     JOIN users u ON u.id = s.user_id
     LEFT JOIN members m ON m.family_id = s.family_id AND m.user_id = s.user_id
     LEFT JOIN rows c ON c.family_id = u.family_id AND c.tab = 'children' AND c.id = u.child_id`,
    hash,
    hash,
  );
  if (!row) throw no('auth_invalid');
  if (row.deactivated_at) throw no('account_deactivated');
  if (row.revoked_at) throw no('device_revoked');
  // A device of a deleted child is refused: the page on which parents could remove it is gone.
  if (row.child_deleted) throw no('child_profile_deleted');
  if (now() - row.last_seen_at > UNUSED_MS) throw no('session_expired');
  if (row.last_seen_at === row.created_at || now() - row.last_seen_at > 60_000) {
    try {
      db.run('UPDATE sessions SET last_seen_at = ? WHERE id = ?', now(), row.id);
    } catch (error) {
      // On a full disk this note is left out, so that people can at least still read.
      if (!isDiskFull(error)) throw error;
    }
  }
  return {
    id: row.id,
    token: hash,
    userId: row.user_id,
    familyId: row.family_id,
    heldFamilyId: row.token_family,
    household: row.status === 'active' ? row.family_id : row.user_id,
    childId: row.child_id,
    confirmedAt: row.confirmed_at,
    role: row.role,
    status: row.status,
    perms: JSON.parse(row.perms ?? '{}'),
  };
}
