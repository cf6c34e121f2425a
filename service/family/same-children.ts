import { type ChildDevicePerm } from '@/api/wire/family';

import { type Service } from '../core/service';
import { fillRow, getRow, liveRows, type Values, valuesOf } from '../sync/rows';
import { childPerms, childSettings } from './rights';

type Child = Values & { id: string };

const nameOf = ({ name }: Child) => String(name).trim();

/** What tells that two children are one, the surest sign first. */
const SIGNS: ((one: Child, other: Child) => boolean)[] = [
  (one, other) => one.id === other.id,
  (one, other) =>
    nameOf(one) === nameOf(other) && Boolean(one.birthday) && one.birthday === other.birthday,
  (one, other) => nameOf(one) === nameOf(other),
];

/** Which child of the kept family each of the others becomes, one of them at most. */
export function findSameChildren(
  { db }: Service,
  fromId: string,
  intoId: string,
): Map<string, string> {
  const kept = liveRows(db, intoId, 'children');
  const same = new Map<string, string>();
  for (const isSame of SIGNS) {
    for (const child of liveRows(db, fromId, 'children')) {
      if (same.has(child.id)) continue;
      const taken = new Set(same.values());
      const twin = kept.find((one) => !taken.has(one.id) && isSame(one, child));
      if (twin) same.set(child.id, twin.id);
    }
  }
  return same;
}

/** Where a child is named beside the rows that phones share. */
const NAMED_IN = [
  `UPDATE users SET child_id = ? WHERE child_id = ?
     AND id IN (SELECT user_id FROM members WHERE family_id = ?)`,
  'UPDATE OR IGNORE child_settings SET child_id = ? WHERE child_id = ? AND family_id = ?',
  'UPDATE child_aliases SET became = ? WHERE became = ? AND family_id = ?',
  'UPDATE contributions SET child_id = ? WHERE child_id = ? AND family_id = ?',
  `UPDATE news SET body = json_set(body, '$.child_id', ?)
   WHERE body ->> 'child_id' = ? AND family_id = ?`,
];

/** Makes one child of two, as far as that goes beyond the rows that name them. */
export function joinChildren(
  service: Service,
  [fromId, gone]: [familyId: string, childId: string],
  [intoId, kept]: [familyId: string, childId: string],
): void {
  const { db } = service;
  fillRow(service, intoId, 'children', kept, valuesOf(getRow(db, fromId, 'children', gone)!));
  if (childSettings(service, fromId, gone) && childSettings(service, intoId, kept)) {
    // Its devices may do what both families have allowed.
    const perms = childPerms(service, intoId, kept);
    for (const [perm, allowed] of Object.entries(childPerms(service, fromId, gone))) {
      if (!allowed) perms[perm as ChildDevicePerm] = false;
    }
    const sql = 'UPDATE child_settings SET perms = ? WHERE family_id = ? AND child_id = ?';
    db.run(sql, JSON.stringify(perms), intoId, kept);
  }
  if (gone === kept) return;
  // Other families may name a child by the same id: only these two families' things change.
  for (const sql of NAMED_IN) db.run(sql, kept, gone, fromId);
  const alias = 'INSERT OR REPLACE INTO child_aliases (family_id, id, became) VALUES (?, ?, ?)';
  db.run(alias, intoId, gone, kept);
}
