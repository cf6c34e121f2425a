import { type MembershipStatus } from '@/api/wire/auth';
import { type FamilyRole } from '@/api/wire/family';

import { type Fields } from '../core/fields';
import { Refusal } from '../core/refusal';
import { newId, randomText, type Service } from '../core/service';
import { type Role } from '../core/sessions';

export const MAX_FAMILIES = 3;
const MAX_MEMBERS = 12;
/** Without the signs that look alike on a note on the fridge. */
const CODE_SIGNS = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789';

export type Family = {
  id: string;
  name: string;
  invite_code: string;
  require_approval: number;
  merged_into: string | null;
};

export const getFamily = ({ db }: Service, id: string) =>
  db.get<Family>('SELECT * FROM families WHERE id = ?', id);

/** The families that have become part of this one. */
export const absorbedBy = ({ db }: Service, id: string): string[] =>
  db.all<{ id: string }>('SELECT id FROM families WHERE merged_into = ?', id).map((row) => row.id);

/** Whether the phone that asks has the data of a family that the service has lost. */
export function isLastCopy(service: Service, asked: Fields): boolean {
  const held = asked.text('held_family', 64);
  return Boolean(held) && !getFamily(service, held);
}

/** What a family is called until it chooses a name. */
export const homeName = (owner: string, lang: 'zh' | 'en'): string =>
  lang === 'en' ? `${owner ? `${owner}’s` : 'Our'} family` : `${owner ? `${owner}的` : '我们'}家`;

/**
 * Called when somebody chooses a nickname for the first time. The families that they own are named
 * after it, unless these already have names of their own.
 */
export function nameFamilies({ db }: Service, ownerId: string, owner: string): void {
  for (const lang of ['zh', 'en'] as const) {
    db.run(
      `UPDATE families SET name = ? WHERE name = ?
         AND id IN (SELECT family_id FROM members WHERE user_id = ? AND role = 'owner')`,
      ...[homeName(owner, lang), homeName('', lang), ownerId],
    );
  }
}

const newInviteCode = (service: Service) => randomText(service, 8, CODE_SIGNS);

/**
 * Makes all invitations and codes worthless, so that a former member can't come back with one of
 * them. The family's request to merge ends, too: that member might join the other family, and come
 * back with it.
 */
function endInvitations(service: Service, familyId: string): void {
  const { db } = service;
  db.run('UPDATE families SET invite_code = ? WHERE id = ?', newInviteCode(service), familyId);
  db.run('DELETE FROM invites WHERE family_id = ?', familyId);
  db.run('DELETE FROM pair_codes WHERE family_id = ?', familyId);
  db.run("UPDATE merges SET answer = 'cancel' WHERE answer IS NULL AND from_id = ?", familyId);
}

export function createFamily(service: Service, ownerId: string, name: string): Family {
  const id = newId(service);
  service.db.run(
    'INSERT INTO families (id, name, invite_code, created_at) VALUES (?, ?, ?, ?)',
    id,
    name,
    newInviteCode(service),
    service.now(),
  );
  addMember(service, id, ownerId, 'owner', 'active');
  return getFamily(service, id)!;
}

/**
 * Finds a family that the user has already made under this name, and that nobody has used. If the
 * answer to the phone was lost, it asks for the family again, and must not get a second one.
 */
export function findUnheard(service: Service, ownerId: string, name: string): Family | undefined {
  const used = `SELECT 1 FROM rows WHERE family_id = ?1
                UNION ALL SELECT 1 FROM members WHERE family_id = ?1 AND user_id <> ?2`;
  return familiesOf(service, ownerId).find(
    (one) => one.name === name && one.role === 'owner' && !service.db.get(used, one.id, ownerId),
  );
}

/** Makes a new family for a user who belongs to none, since everybody needs one. */
export function ownFamily(service: Service, userId: string, lang: 'zh' | 'en'): Family {
  const sql = 'SELECT display_name AS name FROM users WHERE id = ?';
  const { name } = service.db.get<{ name: string }>(sql, userId)!;
  return createFamily(service, userId, homeName(name, lang));
}

export function addMember(
  { db, now }: Service,
  familyId: string,
  userId: string,
  role: Role,
  status: MembershipStatus,
): void {
  db.run(
    `INSERT INTO members (family_id, user_id, role, status, joined_at) VALUES (?, ?, ?, ?, ?)
     ON CONFLICT DO NOTHING`,
    familyId,
    userId,
    role,
    status,
    now(),
  );
}

/** Takes somebody out of a family, whether they have left by themselves or were removed. */
export function removeMember(service: Service, familyId: string, userId: string): void {
  const sql = 'DELETE FROM members WHERE family_id = ? AND user_id = ? RETURNING status';
  const gone = service.db.get<{ status: MembershipStatus }>(sql, familyId, userId);
  // Invitations stay valid after somebody who was only waiting to be let in.
  if (gone?.status === 'active') endInvitations(service, familyId);
}

/**
 * Ends a family in which no grown-up is left. The children's devices lose their access, and an open
 * request to merge is cancelled. Its data is erased after some weeks (`account/closed-accounts.ts`).
 */
export function closeFamily({ db }: Service, id: string): void {
  db.run('DELETE FROM members WHERE family_id = ?', id);
  db.run('UPDATE families SET empty_days = 0 WHERE id = ?', id);
  const open = 'answer IS NULL AND ? IN (from_id, to_id)';
  db.run(`UPDATE merges SET answer = 'cancel' WHERE ${open}`, id);
}

/** The families that a user belongs to, the one joined last first, then those they wait to join. */
export const familiesOf = ({ db }: Service, userId: string) =>
  db.all<Family & { role: FamilyRole; relation: string; status: MembershipStatus }>(
    `SELECT f.*, m.role, m.relation, m.status FROM members m JOIN families f ON f.id = m.family_id
     WHERE m.user_id = ? ORDER BY m.status, m.joined_at DESC, f.id`,
    userId,
  );

/** Lets a user into the family of an invite code, or puts the request before its managers. */
export function joinByCode(service: Service, userId: string, code: string): Family {
  const family = findByCode(service, code);
  const mine = familiesOf(service, userId);
  if (mine.some(({ id }) => id === family.id)) return family;
  if (mine.length >= MAX_FAMILIES) throw new Refusal(409, 'families_max', { max: MAX_FAMILIES });
  const { n } = service.db.get<{ n: number }>(
    `SELECT COUNT(*) AS n FROM members WHERE family_id = ? AND role <> 'child'`,
    family.id,
  )!;
  if (n >= MAX_MEMBERS) throw new Refusal(409, 'family_full', { max: MAX_MEMBERS });
  addMember(service, family.id, userId, 'member', family.require_approval ? 'pending' : 'active');
  return family;
}

/**
 * Called when somebody who already has an account signs in with an invite code. They don't join at
 * once, but find an invitation in the app, and decide then.
 */
export function inviteByCode(service: Service, userId: string, code: string): void {
  const id = familyOfCode(service, code)?.id;
  // An invite code that is no longer valid must not keep people out of their own family.
  if (!id || familiesOf(service, userId).some((family) => family.id === id)) return;
  const sql = 'INSERT OR IGNORE INTO invites (id, family_id, user_id) VALUES (?, ?, ?)';
  service.db.run(sql, newId(service), id, userId);
}

/** A family without an owner takes nobody in, since no grown-up is left to let anybody in. */
const familyOfCode = ({ db }: Service, code: string) =>
  db.get<Family>(
    `SELECT f.* FROM families f JOIN members m ON m.family_id = f.id AND m.role = 'owner'
     WHERE f.invite_code = ?`,
    code.trim().toUpperCase(),
  );

export function findByCode(service: Service, code: string): Family {
  const family = familyOfCode(service, code);
  if (!family) throw new Refusal(404, 'invite_code_invalid');
  return family;
}
