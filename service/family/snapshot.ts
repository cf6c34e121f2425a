import { type Role } from '../account/sessions';
import { type Member } from '../core/callers';
import { localTime, type Service } from '../core/service';
import { countRows, liveRows } from '../sync/rows';
import { familiesOf, getFamily } from './families';

type MemberRow = {
  id: string;
  role: Role;
  relation: string;
  status: 'pending' | 'active';
  perms: string;
  joined_at: number;
  display_name: string;
  email: string | null;
  phone: string | null;
  avatar_url: string | null;
  child_id: string | null;
};

export const maskPhone = (phone: string) => `${phone.slice(0, 3)}****${phone.slice(-4)}`;
export const maskEmail = (email: string) => email.replace(/^(.).*(?=@)/, '$1***');

const ALL = { log: true, inventory: true, plan: true, invite: true };

/** Everybody in the family, children's accounts apart. Others' addresses are shown in part only. */
export function familyPeople({ db }: Service, who: Member) {
  const rows = db.all<MemberRow>(
    `SELECT u.id, m.role, m.relation, m.status, m.perms, m.joined_at,
            u.display_name, u.email, u.phone, u.avatar_url, u.child_id
     FROM members m JOIN users u ON u.id = m.user_id
     WHERE m.family_id = ? ORDER BY m.joined_at, u.id`,
    who.familyId,
  );
  const mine = (id: string) => id === who.userId;
  return {
    members: rows
      .filter(({ role }) => role !== 'child')
      .map((row) => ({
        id: row.id,
        role: row.role,
        is_owner: row.role === 'owner',
        relation: row.relation,
        display_name: row.display_name,
        email: row.email && (mine(row.id) ? row.email : maskEmail(row.email)),
        phone: row.phone && (mine(row.id) ? row.phone : maskPhone(row.phone)),
        avatar_url: row.avatar_url,
        perms: { ...ALL, ...(row.role === 'member' ? JSON.parse(row.perms) : {}) },
        membership_status: row.status,
        joined_at: localTime(row.joined_at),
      })),
    child_accounts: rows
      .filter(({ role }) => role === 'child')
      .map(({ id, child_id }) => ({ id, child_id })),
  };
}

export const familyCounts = ({ db }: Service, familyId: string) => ({
  children: countRows(db, familyId, 'children'),
  shelf: countRows(db, familyId, 'family_books'),
  logs: countRows(db, familyId, 'reading_logs'),
});

type Merge = { id: string; from_id: string; to_id: string; primary_id: string };

export const mergeOf = ({ db }: Service, familyId: string) =>
  db.get<Merge>('SELECT * FROM merges WHERE from_id = ? OR to_id = ?', familyId, familyId);

/** A request to become one family, as either side sees it. */
export function mergeRecord(service: Service, familyId: string) {
  const merge = mergeOf(service, familyId);
  if (!merge) return null;
  const side = (id: string) => {
    const { shelf, logs } = familyCounts(service, id);
    const sql = `SELECT COUNT(*) AS n FROM members WHERE family_id = ? AND role <> 'child'`;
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

/** What every exchange tells about the family. */
export function familySnapshot(service: Service, who: Member) {
  const merge = mergeRecord(service, who.familyId);
  return {
    name: getFamily(service, who.familyId)!.name,
    ...familyPeople(service, who),
    merge_incoming:
      merge?.direction === 'incoming' ? { id: merge.id, from_name: merge.theirs.name } : null,
  };
}

export const invitesFor = ({ db }: Service, userId: string) =>
  db.all(
    `SELECT i.id, f.name AS family_name,
       (SELECT COALESCE(NULLIF(m.relation, ''), u.display_name) FROM members m
          JOIN users u ON u.id = m.user_id
          WHERE m.family_id = f.id AND m.role = 'owner') AS inviter,
       (SELECT COUNT(*) FROM members m WHERE m.family_id = f.id AND m.role <> 'child') AS members
     FROM invites i JOIN families f ON f.id = i.family_id
     WHERE i.user_id = ? AND f.merged_into IS NULL`,
    userId,
  );

export const membershipsOf = (service: Service, who: Member) =>
  familiesOf(service, who.userId).map((family) => ({
    family_id: family.id,
    name: family.name,
    relation: family.relation,
    role: family.role,
    membership_status: family.status,
    is_current: family.id === who.familyId,
    // Who still waits to be let in learns nothing about the children.
    children:
      family.status === 'active'
        ? liveRows(service.db, family.id, 'children').map(({ name }) => name)
        : [],
  }));
