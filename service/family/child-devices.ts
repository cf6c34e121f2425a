import { type AuthResult } from '@/api/wire/auth';
import { type ChildDeviceList, type ChildPairCode } from '@/api/wire/family';

import { countAttempts, noteAttempt } from '../core/attempts';
import { type Callers, type Member } from '../core/callers';
import { networkOf } from '../core/network-of';
import { missing, Refusal } from '../core/refusal';
import { getRow, valuesOf } from '../core/rows';
import { hashCode } from '../core/secrets';
import { localTime, newId, randomText, type Service } from '../core/service';
import { openSession } from '../core/sessions';
import { absorbedBy, addMember, isLastCopy } from './families';
import { childPerms, childSettings, isChildPerm } from './rights';

const CODE_LIVES_S = 180;
const CONSENT_VERSION = '2026-11-05';
/**
 * The accounts of a child, by its id and family. The sessions of devices that were off while two families
 * became one still name the former family.
 */
const ACCOUNTS = 'SELECT id FROM users WHERE child_id = ? AND family_id = ?';
const GUESSES = 10;
const GUESS_WINDOW_MS = 10 * 60_000;

/** Tablets and phones that belong to a child. All of a child's devices share one account. */
export function childDeviceRoutes({ open, adult, manager }: Callers, service: Service): void {
  const { db, now } = service;

  const liveChild = (who: Member, childId: string) => {
    const row = getRow(db, who.familyId, 'children', childId);
    if (!row || row.deleted) throw missing('child_not_found');
    return row;
  };
  const save = (who: Member, childId: string, column: 'perms' | 'consent', value: string) =>
    db.run(
      `INSERT INTO child_settings (family_id, child_id, ${column}) VALUES (?, ?, ?)
       ON CONFLICT DO UPDATE SET ${column} = excluded.${column}`,
      who.familyId,
      childId,
      value,
    );

  /** Draws again if the same code has been given out for another child. */
  const freeCode = (): string => {
    const code = randomText(service, 6, '0123456789');
    const isTaken = db.get('SELECT 1 FROM pair_codes WHERE code = ?', hashCode(code));
    return isTaken ? freeCode() : code;
  };

  manager.post<ChildPairCode>('/family/children/:id/pair', ({ who, param }) => {
    const childId = param('id');
    liveChild(who, childId);
    if (childSettings(service, who.familyId, childId)?.consent !== CONSENT_VERSION) {
      throw new Refusal(409, 'consent_required');
    }
    db.run(
      'DELETE FROM pair_codes WHERE (family_id = ? AND child_id = ?) OR expires_at < ?',
      who.familyId,
      childId,
      now(),
    );
    const code = freeCode();
    db.run(
      'INSERT INTO pair_codes (code, family_id, child_id, expires_at) VALUES (?, ?, ?, ?)',
      hashCode(code),
      who.familyId,
      childId,
      now() + CODE_LIVES_S * 1000,
    );
    return { code, expires_in: CODE_LIVES_S };
  });

  open.post<AuthResult>('/auth/child-pair', ({ body, device }) => {
    const guesses = `pair-from:${networkOf(device.ip)}`;
    if (countAttempts(service, guesses, GUESS_WINDOW_MS) >= GUESSES) {
      throw new Refusal(429, 'code_too_many_attempts');
    }
    const hash = hashCode(body.required('code', 12));
    const pair = db.get<{ family_id: string; child_id: string }>(
      'SELECT * FROM pair_codes WHERE code = ? AND expires_at > ?',
      hash,
      now(),
    );
    if (!pair) {
      noteAttempt(service, guesses);
      throw new Refusal(400, 'code_wrong');
    }
    const child = getRow(db, pair.family_id, 'children', pair.child_id);
    if (!child || child.deleted) throw missing('child_not_found');
    return db.transaction(() => {
      db.run('DELETE FROM pair_codes WHERE code = ?', hash);
      const { family_id: familyId, child_id: childId } = pair;
      const userId =
        childAccount(service, familyId, childId) ?? openAccount(service, familyId, childId);
      return {
        token: openSession(service, userId, familyId, device),
        user_id: userId,
        same_users: allAccounts(service, familyId, childId),
        family_id: familyId,
        membership_status: 'active',
        child_id: childId,
        child_name: String(valuesOf(child).name),
        is_new: false,
        joined_family: false,
        absorbed_families: absorbedBy(service, familyId),
        is_last_copy: isLastCopy(service, body),
      };
    });
  });

  adult.get<ChildDeviceList>('/family/children/:id/devices', ({ who, param }) => {
    const childId = param('id');
    liveChild(who, childId);
    const devices = db.all<{ id: string; device: string; platform: string; last_seen_at: number }>(
      `SELECT s.id, s.device, s.platform, s.last_seen_at FROM sessions s
       JOIN users u ON u.id = s.user_id
       WHERE u.child_id = ? AND u.family_id = ? AND s.revoked_at IS NULL ORDER BY s.created_at`,
      childId,
      who.familyId,
    );
    const consent = childSettings(service, who.familyId, childId)?.consent;
    return {
      devices: devices.map((one) => ({ ...one, last_seen_at: localTime(one.last_seen_at) })),
      perms: childPerms(service, who.familyId, childId),
      consent: { version: CONSENT_VERSION, agreed: consent === CONSENT_VERSION },
    };
  });

  manager.post('/family/children/:id/perms', ({ who, param, body }) => {
    const childId = param('id');
    liveChild(who, childId);
    const perm = body.required('perm');
    if (!isChildPerm(perm)) throw new Refusal(400, 'invalid_field', { field: 'perm' });
    const perms = { ...childPerms(service, who.familyId, childId), [perm]: body.flag('allowed') };
    save(who, childId, 'perms', JSON.stringify(perms));
  });

  manager.post('/family/children/:id/consent', ({ who, param, body }) => {
    const childId = param('id');
    liveChild(who, childId);
    save(who, childId, 'consent', body.required('version', 40));
  });

  manager.post('/family/children/:id/devices/:device/revoke', ({ who, param }) => {
    const revoked = db.run(
      `UPDATE sessions SET revoked_at = ? WHERE id = ? AND user_id IN (${ACCOUNTS})`,
      ...[now(), param('device'), param('id'), who.familyId],
    );
    if (!revoked) throw missing('device_not_found');
  });

  manager.post('/family/child-profile-consent', ({ who, body }) => {
    db.run(
      'INSERT OR IGNORE INTO consents (family_id, version, user_id, at) VALUES (?, ?, ?, ?)',
      who.familyId,
      body.required('version', 40),
      who.userId,
      now(),
    );
  });
}

/**
 * Called when a deleted profile comes back. The deletion has shut out the child's devices and whoever
 * holds a printed reading log, maybe on purpose: a parent who has left may still have one. So each
 * device has to be paired again, and each log printed anew.
 */
export function keepShutOut({ db, now }: Service, familyId: string, childId: string): void {
  db.run(
    `UPDATE sessions SET revoked_at = ? WHERE user_id IN (${ACCOUNTS})`,
    ...[now(), childId, familyId],
  );
  db.run('DELETE FROM statements WHERE family_id = ? AND child_id = ?', familyId, childId);
}

/** The account that the devices of a child sign in to. */
export const childAccount = ({ db }: Service, familyId: string, childId: string) =>
  db.get<{ id: string }>(
    `SELECT u.id FROM users u JOIN members m ON m.user_id = u.id
     WHERE u.child_id = ? AND m.family_id = ?`,
    childId,
    familyId,
  )?.id;

/**
 * All accounts that a child has had: when two families became one, it may have had one in each. A
 * device that was signed out before that only knows its own, and recognises the child by this list.
 */
const allAccounts = ({ db }: Service, familyId: string, childId: string): string[] =>
  db.all<{ id: string }>(ACCOUNTS, childId, familyId).map(({ id }) => id);

function openAccount(service: Service, familyId: string, childId: string): string {
  const { db } = service;
  const id = newId(service);
  db.run(
    'INSERT INTO users (id, child_id, family_id, created_at) VALUES (?, ?, ?, ?)',
    id,
    childId,
    familyId,
    service.now(),
  );
  addMember(service, familyId, id, 'child', 'active');
  return id;
}
