/*
 * Tells an account about itself and its families, and lets it change its nickname and picture or
 * close itself. `/me` puts one record together from the user, the family and its people, and cuts
 * it down for children and for those who aren't active members. `deactivation` finds the families
 * that stand in the way of closing. The app can ask for that beforehand, but `/me/deactivate`
 * works it out again, since the families may have changed in between.
 */
import { type DeactivationInfo } from '@/api/wire/auth';
import { type MeRecord } from '@/api/wire/family';

import { type Callers, may, type Member } from '../core/callers';
import { dropPhoto, readImage, savePhoto } from '../core/photos';
import { Refusal } from '../core/refusal';
import { type Service } from '../core/service';
import { childPerms } from '../family/rights';
import {
  closeFamily,
  familiesOf,
  getFamily,
  MAX_FAMILIES,
  nameFamilies,
  removeMember,
} from '../family/families';
import {
  familyCounts,
  familyPeople,
  invitesFor,
  membershipsOf,
  mergeRecord,
} from '../family/snapshot';
import { forgetPerson } from './closed-accounts';
import { type User } from './sign-in';

export function meRoutes({ belonging, account }: Callers, service: Service): void {
  const { db, now } = service;
  const userOf = (who: Member) => db.get<User>('SELECT * FROM users WHERE id = ?', who.userId)!;

  belonging.get<MeRecord>('/me', ({ who }) => {
    const user = userOf(who);
    const family = getFamily(service, who.familyId)!;
    // Whoever isn't an active member sees only the owner and themselves among the members, no
    // invite code, and zeros instead of the family's counts.
    const inside = who.status === 'active';
    const people = familyPeople(service, who);
    return {
      user_id: user.id,
      email: user.email ?? '',
      phone: user.phone,
      name_public: Boolean(user.name_public),
      child_id: who.childId,
      ...(who.childId && { child_perms: childPerms(service, who.familyId, who.childId) }),
      family: {
        id: family.id,
        name: family.name,
        invite_code: inside && !who.childId && may(who, 'invite') ? family.invite_code : '',
        require_approval: Boolean(family.require_approval),
        members: inside
          ? people.members
          : people.members.filter((one) => one.is_owner || one.id === who.userId),
        merge: inside && !who.childId ? mergeRecord(service, who.familyId) : null,
        child_accounts: inside ? people.child_accounts : [],
      },
      families: who.childId ? [] : membershipsOf(service, who),
      max_families: MAX_FAMILIES,
      overview: inside ? familyCounts(service, who.familyId) : { children: 0, shelf: 0, logs: 0 },
      invites: who.childId ? [] : invitesFor(service, who.userId),
    };
  });

  account.post('/me/name-public', ({ who, body }) => {
    const open = body.flag('public') ? 1 : 0;
    db.run('UPDATE users SET name_public = ? WHERE id = ?', open, who.userId);
  });

  account.post('/me/display-name', ({ who, body }) => {
    const name = body.text('name', 200);
    if (name.length > 24) throw new Refusal(400, 'display_name_too_long', { max: 24 });
    // Only a first nickname is passed on to the families. The check reads the stored one, so it
    // has to come before the UPDATE.
    if (name && !userOf(who).display_name) nameFamilies(service, who.userId, name);
    db.run('UPDATE users SET display_name = ? WHERE id = ?', name, who.userId);
  });

  const setAvatar = (who: Member, path: string | null) => {
    // The user's row is what leads to the old picture, so that is dropped before the path is
    // overwritten. An upload is read and saved before this runs: if it fails, the old picture
    // stays.
    dropPhoto(service, userOf(who).avatar_url);
    db.run('UPDATE users SET avatar_url = ? WHERE id = ?', path, who.userId);
    return { avatar_url: path };
  };
  account.upload<{ avatar_url: string | null }>('/me/avatar', async ({ who, body }) =>
    setAvatar(who, await savePhoto(service, 'avatars', null, await readImage(who, body), 512)),
  );
  account.delete<{ avatar_url: string | null }>('/me/avatar', ({ who }) => setAvatar(who, null));

  const deactivation = (who: Member): DeactivationInfo => {
    const families = familiesOf(service, who.userId).map((family) => {
      const isIn = family.status === 'active';
      const { shelf, logs } = isIn ? familyCounts(service, family.id) : { shelf: 0, logs: 0 };
      // Children and people who aren't active don't count, because they can't take over. An owner
      // with one other active parent is blocked; an owner with only a child's account beside them
      // isn't, and the family is closed with the account.
      const others = db.get<{ n: number }>(
        `SELECT COUNT(*) AS n FROM members
         WHERE family_id = ? AND user_id <> ? AND status = 'active' AND role <> 'child'`,
        family.id,
        who.userId,
      )!.n;
      const { id, name, role } = family;
      return { id, name, role, books: shelf, logs, other_active: others };
    });
    const blockers = families
      .filter(({ role, other_active }) => role === 'owner' && other_active > 0)
      .map(({ id, name, other_active }) => ({ family_id: id, name, other_active }));
    return { blockers, families, can_deactivate: blockers.length === 0 };
  };
  account.get<DeactivationInfo>('/me/deactivation', ({ who }) => deactivation(who));

  account.post<{ revoked_sessions: number }>('/me/deactivate', ({ who }) => {
    const { blockers, families } = deactivation(who);
    if (blockers.length) throw new Refusal(409, 'owner_stays');
    return db.transaction(() => {
      // The row itself stays, with its phone number and e-mail address. Both are unique, so no
      // other account can take them.
      db.run('UPDATE users SET deactivated_at = ? WHERE id = ?', now(), who.userId);
      forgetPerson(service, who.userId);
      // `other_active` was counted before anything changed: 0 means that this person was the last
      // adult, so the whole family closes.
      for (const { id, other_active } of families) {
        if (other_active === 0) closeFamily(service, id);
        else removeMember(service, id, who.userId);
      }
      // Unlike `/auth/sessions/revoke-others`, this also ends the session that is asking, and the
      // number includes it.
      const revoked = db.run(
        'UPDATE sessions SET revoked_at = ? WHERE user_id = ? AND revoked_at IS NULL',
        now(),
        who.userId,
      );
      return { revoked_sessions: revoked };
    });
  });
}
