/*
 * Handles what people do with their membership: founding, joining, switching and leaving families,
 * and managing the others in them. Routes that move a device end in `enter`, which stores the new
 * current family and answers with a new token. Routes that change another member first load that
 * member through `theMember`, so an id from outside the family ends in "not found", and then write
 * through `setMember`. Steps that belong together run in one transaction, so a refusal halfway
 * leaves nothing half done.
 */
import { type MembershipStatus, type ScopeRequest, type ScopeResult } from '@/api/wire/auth';
import { type FamilyRole, type MemberPerms } from '@/api/wire/family';

import { mayAttempt } from '../core/attempts';
import { type Callers, type Member } from '../core/callers';
import { missing, Refusal } from '../core/refusal';
import { type Service } from '../core/service';
import { moveSession, type Session } from '../core/sessions';
import {
  createFamily,
  familiesOf,
  findByCode,
  findUnheard,
  getFamily,
  homeName,
  joinByCode,
  MAX_FAMILIES,
  ownFamily,
  removeMember,
} from './families';
import { readPerms } from './snapshot';

const PERMS = ['log', 'inventory', 'plan', 'invite'] as const;
const JOINS_PER_DAY = 5;
const DAY_MS = 86_400_000;

type Membership = { role: FamilyRole; status: MembershipStatus; perms: string; relation: string };

/**
 * A phone that got no answer sends its request again. So it is no error if the change has been made
 * already.
 */
export function familyRoutes(to: Callers, service: Service): void {
  const { db } = service;
  const { session, account, manager, owner } = to;

  // Children's accounts are left out, so for them this is undefined. `enter` relies on that, and
  // the routes about members can't touch a child's account.
  const membership = (familyId: string, userId: string) =>
    db.get<Membership>(
      `SELECT role, status, perms, relation FROM members
       WHERE family_id = ? AND user_id = ? AND role <> 'child'`,
      familyId,
      userId,
    );
  const theMember = (who: Member, userId: string) => {
    const member = membership(who.familyId, userId);
    if (!member) throw missing('member_not_found');
    return member;
  };
  // The column's name becomes part of the SQL text, so it must be a literal from this code and
  // never come from a request. The value is bound.
  const setMember = (who: Member, userId: string, column: string, value: string) =>
    db.run(
      `UPDATE members SET ${column} = ? WHERE family_id = ? AND user_id = ?`,
      value,
      who.familyId,
      userId,
    );
  const refuse = () => new Refusal(403, 'not_allowed');

  /** Moves this device to a family. The answer contains its new token. */
  const enter = (who: Session, familyId: string, isNew = false) => {
    // A child's account finds no membership here and counts as active.
    const status = membership(familyId, who.userId)?.status ?? 'active';
    db.run('UPDATE users SET family_id = ? WHERE id = ?', familyId, who.userId);
    return {
      token: moveSession(service, who, familyId),
      user_id: who.userId,
      family_id: familyId,
      membership_status: status,
      name: getFamily(service, familyId)!.name,
      joined_family: isNew,
    };
  };
  const firstFamily = (userId: string, lang: 'zh' | 'en') =>
    familiesOf(service, userId)[0] ?? ownFamily(service, userId, lang);
  const join = (who: Member, code: string) =>
    db.transaction(() => {
      const { id } = findByCode(service, code);
      // Has to be asked before `joinByCode`, after which the user would be found either way. A
      // request sent again by somebody who is already in doesn't use up an attempt.
      const isNew = !membership(id, who.userId);
      // Attempts are counted for each user and code together, and "ab12" and "AB12" count as one
      // code.
      const key = `join:${who.userId}:${code.toUpperCase()}`;
      if (isNew && !mayAttempt(service, key, JOINS_PER_DAY, DAY_MS)) {
        throw new Refusal(429, 'join_requests_daily');
      }
      joinByCode(service, who.userId, code);
      // An invitation to this family is settled by joining, also when the code was typed in by
      // hand.
      db.run('DELETE FROM invites WHERE family_id = ? AND user_id = ?', id, who.userId);
      return enter(who, id, isNew);
    });

  session.post<ScopeResult, ScopeRequest>('/auth/rescope', ({ who, body, lang }) => {
    const held = getFamily(service, who.heldFamilyId);
    const families = familiesOf(service, who.userId);
    // Set only if the family this device held was merged into one the user belongs to.
    const merged = families.find(({ id }) => id === held?.merged_into);
    const kept = body.text('family_id', 64);
    // A family that the app asks to keep wins if the user is in it; otherwise the merged one takes
    // its place. Without such a wish this is null, and the next line decides.
    const keeper = kept ? (families.find(({ id }) => id === kept) ?? merged) : null;
    // Somebody with a role stays where they are. The others go to the merged family, or else to
    // the first of their own; with none at all, `home` is undefined and a family is made below,
    // except for a child's device.
    const home = keeper?.id ?? (who.role ? who.familyId : (merged ?? families[0])?.id);
    if (!home && who.childId) throw new Refusal(401, 'device_revoked');
    // If the answer to joining was lost, the app hasn't asked yet who the user is to the children.
    // With `isNew`, it can do so now.
    const own = home && home !== who.heldFamilyId ? membership(home, who.userId) : null;
    const isNew = own?.role === 'member' && !own.relation;
    return db.transaction(() => {
      const answer = enter(who, home ?? firstFamily(who.userId, lang).id, isNew);
      const isOut = !who.childId && !families.some(({ id }) => id === who.heldFamilyId);
      // After a merge, the news is told only on arrival in the merged family: if A went into B but
      // the user lands in C, nothing is said. Without a merge, it is told when the user no longer
      // belongs to the held family.
      const isTold = merged ? merged.id === answer.family_id : isOut;
      const gone = { name: held?.name ?? '', reason: merged ? 'merged' : 'removed' };
      return isTold ? { ...answer, gone } : answer;
    });
  });

  account.post<ScopeResult>('/family/create', ({ who, body, lang }) => {
    const name = body.text('name', 60);
    // Comes before the limit, so that a repeated request which finds its family here gets through
    // even with MAX_FAMILIES reached.
    const unheard = findUnheard(service, who.userId, name);
    if (unheard && unheard.id !== who.familyId) return enter(who, unheard.id);
    if (familiesOf(service, who.userId).length >= MAX_FAMILIES) {
      throw new Refusal(409, 'families_max', { max: MAX_FAMILIES });
    }
    const family = name || homeName('', lang);
    return db.transaction(() => enter(who, createFamily(service, who.userId, family).id));
  });

  account.post<ScopeResult>('/family/join', ({ who, body }) =>
    join(who, body.required('invite_code', 12)),
  );

  account.post<ScopeResult>('/family/switch', ({ who, body }) => {
    const familyId = body.required('family_id', 64);
    if (!membership(familyId, who.userId)) throw missing('family_gone');
    return enter(who, familyId);
  });

  account.post<ScopeResult>('/family/leave', ({ who, lang }) => {
    if (who.role === 'owner') throw new Refusal(409, 'owner_stays');
    return db.transaction(() => {
      // Goes first, so that `firstFamily` chooses from what is left, or makes a family if nothing
      // is.
      removeMember(service, who.familyId, who.userId);
      return enter(who, firstFamily(who.userId, lang).id);
    });
  });

  const inviteCode = (who: Member, id: string) => {
    const invite = db.get<{ invite_code: string }>(
      `SELECT f.invite_code FROM invites i JOIN families f ON f.id = i.family_id
       WHERE i.id = ? AND i.user_id = ?`,
      id,
      who.userId,
    );
    if (!invite) throw missing('invite_code_invalid');
    return invite.invite_code;
  };
  account.post<ScopeResult>('/family/invites/:id/accept', ({ who, param }) =>
    join(who, inviteCode(who, param('id'))),
  );
  account.post('/family/invites/:id/decline', ({ who, param }) => {
    // Deleting what is gone already changes nothing, so declining twice is no error.
    db.run('DELETE FROM invites WHERE id = ? AND user_id = ?', param('id'), who.userId);
  });

  account.post('/family/relation', ({ who, body }) => {
    const id = body.text('member_id', 64) || who.userId;
    const member = theMember(who, id);
    const mine = id === who.userId;
    const manages = who.role !== 'member' && who.status === 'active';
    const relation = body.required('relation', 60);
    // A plain member may fill in their own relation once or send the same again: after "Grandma",
    // another "Grandma" passes and "Aunt" is refused. Active managers may change it for anybody.
    const isOpen = !member.relation || member.relation === relation;
    if (!manages && !(mine && isOpen)) throw refuse();
    setMember(who, id, 'relation', relation);
  });

  manager.post<{ perms: MemberPerms }>('/family/members/:id/perms', ({ who, param, body }) => {
    const member = theMember(who, param('id'));
    // The switches count for plain members only; `familyPeople` shows owners and admins with every
    // right.
    if (member.role !== 'member') throw refuse();
    const perms = readPerms(member.perms);
    for (const perm of PERMS) if (body.has(perm)) perms[perm] = body.flag(perm);
    // Planning needs logging, so it goes off as well, even if the same request switches it on.
    if (!perms.log) perms.plan = false;
    setMember(who, param('id'), 'perms', JSON.stringify(perms));
    return { perms };
  });

  manager.post('/family/members/:id/approve', ({ who, param }) => {
    theMember(who, param('id'));
    setMember(who, param('id'), 'status', 'active');
  });

  manager.post('/family/members/:id/remove', ({ who, param }) => {
    const { role } = theMember(who, param('id'));
    // The owner can't be removed by anybody, and an admin only by the owner.
    if (role === 'owner' || (role === 'admin' && who.role !== 'owner')) throw refuse();
    db.transaction(() => removeMember(service, who.familyId, param('id')));
  });

  const setRole = (who: Member, id: string, role: FamilyRole) => {
    const member = theMember(who, id);
    // Guards promotion, demotion and transfer alike: an owner's role changes only by handing it
    // over, and nobody still waiting for approval gets a role.
    if (member.role === 'owner' || member.status === 'pending') throw refuse();
    const isClosed = 'SELECT 1 FROM users WHERE id = ? AND deactivated_at IS NOT NULL';
    if (db.get(isClosed, id)) throw new Refusal(409, 'promote_deactivated');
    setMember(who, id, 'role', role);
  };
  owner.post('/family/members/:id/promote', ({ who, param }) => setRole(who, param('id'), 'admin'));
  owner.post('/family/members/:id/demote', ({ who, param }) => setRole(who, param('id'), 'member'));

  manager.post('/family/transfer-owner', ({ who, body }) => {
    const heir = body.required('member_id', 64);
    // Stands before the check of the caller's role: when the request is repeated, the former owner
    // is an admin by now and would be refused.
    if (theMember(who, heir).role === 'owner') return;
    if (who.role !== 'owner') throw refuse();
    db.transaction(() => {
      // If `setRole` refuses the heir, the caller remains owner. The transaction also keeps the
      // moment with two owners from lasting.
      setRole(who, heir, 'owner');
      setMember(who, who.userId, 'role', 'admin');
    });
  });

  manager.post('/family/approval', ({ who, body }) => {
    const on = body.flag('require_approval') ? 1 : 0;
    db.run('UPDATE families SET require_approval = ? WHERE id = ?', on, who.familyId);
  });

  manager.post('/family/name', ({ who, body }) => {
    db.run('UPDATE families SET name = ? WHERE id = ?', body.required('name', 60), who.familyId);
  });
}
