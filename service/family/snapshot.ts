/*
 * Gathers what the app shows about families: their people, counts, open merge requests,
 * invitations and memberships. It only reads; rows from the database are turned into the shapes of
 * the wire types, with flags as booleans and rights filled up from their defaults.
 * `familySnapshot` puts the parts together for one member, taking the merge from `mergeRecord`,
 * which in turn builds on `mergeOf` and `familyCounts`.
 */
import {
  type ChildAccount,
  type FamilyInvite,
  type FamilyMember,
  type FamilyMembership,
  type FamilyMerge,
  type FamilyOverview,
  type FamilySnapshot,
  type MemberPerms,
} from '@/api/wire/family';

import { type Member } from '../core/callers';
import { countRows, liveRows } from '../core/rows';
import { localTime, type Service } from '../core/service';
import { familiesOf, getFamily } from './families';

/**
 * A member as the query returns it: `perms` is still JSON text and `joined_at` a number.
 * `familyPeople` converts both.
 */
type MemberRow = Omit<FamilyMember, 'is_owner' | 'perms' | 'joined_at'> & {
  perms: string;
  joined_at: number;
};

/**
 * Keeps the first three and the last four characters: 12345678901 becomes 123****8901.
 */
export const maskPhone = (phone: string) => `${phone.slice(0, 3)}****${phone.slice(-4)}`;
/**
 * Keeps the first character and everything from the last @ on, so "anna" before the @ becomes
 * "a***". The number of stars doesn't tell the length.
 */
export const maskEmail = (email: string) => email.replace(/^(.).*(?=@)/, '$1***');

/**
 * `readPerms` lays the stored JSON over this, so `{"invite":false}` leaves the other three on and
 * `{}` allows everything. Owners and admins get it as it is.
 */
const ALL: MemberPerms = { log: true, inventory: true, plan: true, invite: true };

/** A member may do what is not switched off. */
export const readPerms = (stored: string): MemberPerms => ({ ...ALL, ...JSON.parse(stored) });

/**
 * Everybody in the family, with children's accounts in a list of their own. Of other people's
 * e-mail addresses and phone numbers, only a part is shown.
 */
export function familyPeople({ db }: Service, who: Member) {
  const members = db
    .all<MemberRow>(
      `SELECT u.id, m.role, m.relation, m.status AS membership_status, m.perms, m.joined_at,
              u.display_name, u.email, u.phone, u.avatar_url
       FROM members m JOIN users u ON u.id = m.user_id
       WHERE m.family_id = ? AND m.role <> 'child' ORDER BY m.joined_at, u.id`,
      who.familyId,
    )
    .map(({ email, phone, ...row }): FamilyMember => {
      // People see their own address and number in full, which is why the two are masked here and
      // not in the query.
      const isMe = row.id === who.userId;
      return {
        ...row,
        is_owner: row.role === 'owner',
        email: email && (isMe ? email : maskEmail(email)),
        phone: phone && (isMe ? phone : maskPhone(phone)),
        perms: row.role === 'member' ? readPerms(row.perms) : ALL,
        joined_at: localTime(row.joined_at),
      };
    });
  // `has_device` needs both a session that isn't revoked and a child whose row isn't deleted.
  // SQLite answers EXISTS with 0 or 1, hence the conversion at the end.
  const child_accounts = db
    .all<ChildAccount>(
      `SELECT u.id, u.child_id, EXISTS (
           SELECT 1 FROM sessions s JOIN rows c ON c.family_id = m.family_id AND c.tab = 'children'
           WHERE s.user_id = u.id AND s.revoked_at IS NULL AND c.id = u.child_id AND c.deleted = 0
         ) AS has_device
       FROM members m JOIN users u ON u.id = m.user_id
       WHERE m.family_id = ? AND m.role = 'child' ORDER BY m.joined_at, u.id`,
      who.familyId,
    )
    .map((account) => ({ ...account, has_device: Boolean(account.has_device) }));
  return { members, child_accounts };
}

/** Of a set, the volumes count as books, but not the set itself. */
const COUNT_SHELF = `
  SELECT COUNT(*) AS n FROM rows r JOIN books b ON b.id = r.book_id AND b.kind <> 'set'
  WHERE r.family_id = ? AND r.tab = 'family_books' AND r.deleted = 0`;

export const familyCounts = ({ db }: Service, familyId: string): FamilyOverview => ({
  children: countRows(db, familyId, 'children'),
  shelf: db.get<{ n: number }>(COUNT_SHELF, familyId)!.n,
  logs: countRows(db, familyId, 'reading_logs'),
});

/**
 * `to_id` is the family that was asked: for it, `mergeRecord` calls the request incoming, and for
 * `from_id` outgoing.
 */
export type Merge = {
  id: string;
  from_id: string;
  to_id: string;
  primary_id: string;
  /** "accept", "decline" or "cancel"; null while the request is open. */
  answer: string | null;
};

/**
 * Finds an open request from whichever side it is looked for. One that has been answered no longer
 * matches.
 */
export const mergeOf = ({ db }: Service, familyId: string) =>
  db.get<Merge>('SELECT * FROM merges WHERE ? IN (from_id, to_id) AND answer IS NULL', familyId);

/** A request to become one family, as either side sees it. */
export function mergeRecord(service: Service, familyId: string): FamilyMerge | null {
  const merge = mergeOf(service, familyId);
  if (!merge) return null;
  // Both sides are counted in the same way, so the two can be compared. Children's accounts and
  // people still waiting for approval don't count as members.
  const side = (id: string) => {
    const { shelf, logs } = familyCounts(service, id);
    const sql = `SELECT COUNT(*) AS n FROM members
                 WHERE family_id = ? AND role <> 'child' AND status = 'active'`;
    const members = service.db.get<{ n: number }>(sql, id)!.n;
    return { family_id: id, name: getFamily(service, id)!.name, members, books: shelf, logs };
  };
  const incoming = merge.to_id === familyId;
  return {
    id: merge.id,
    direction: incoming ? 'incoming' : 'outgoing',
    primary_family_id: merge.primary_id,
    mine: side(familyId),
    theirs: side(incoming ? merge.from_id : merge.to_id),
  };
}

/** What the answer to each sync tells about the family. */
export function familySnapshot(service: Service, who: Member): FamilySnapshot {
  // An outgoing request gives null for `merge_incoming`, just as none does, so only the family
  // that was asked hears of it here.
  const merge = mergeRecord(service, who.familyId);
  return {
    name: getFamily(service, who.familyId)!.name,
    ...familyPeople(service, who),
    merge_incoming:
      merge?.direction === 'incoming' ? { id: merge.id, from_name: merge.theirs.name } : null,
  };
}

/**
 * The inviter is always the family's owner, named by their relation to the children or, if that is
 * empty, by their display name. A family without an owner would drop out of the list through the
 * join.
 */
export const invitesFor = ({ db }: Service, userId: string) =>
  db.all<FamilyInvite>(
    `SELECT i.id, f.name AS family_name, COALESCE(NULLIF(o.relation, ''), u.display_name) AS inviter,
       (SELECT COUNT(*) FROM members m WHERE m.family_id = f.id AND m.role <> 'child' AND m.status = 'active') AS members
     FROM invites i JOIN families f ON f.id = i.family_id
     JOIN members o ON o.family_id = f.id AND o.role = 'owner' JOIN users u ON u.id = o.user_id
     WHERE i.user_id = ?`,
    userId,
  );

/**
 * Covers each family that `familiesOf` lists for the user, not just the current one, which is
 * marked by `is_current`.
 */
export const membershipsOf = (service: Service, who: Member): FamilyMembership[] =>
  familiesOf(service, who.userId).map((family) => ({
    family_id: family.id,
    name: family.name,
    relation: family.relation,
    role: family.role,
    membership_status: family.status,
    is_current: family.id === who.familyId,
    // Somebody who still waits to be let in learns nothing about the children.
    children:
      family.status === 'active'
        ? liveRows(service.db, family.id, 'children').map(({ name }) => String(name))
        : [],
  }));
