import { type ChildDevicePerm } from '@/api/wire/family';
import { diffDays, localDate } from '@/lib/day';

import { fillRow, getRow, liveRows, type Values, valuesOf, writeRow } from '../core/rows';
import { type Service } from '../core/service';
import { childAccount } from '../family/child-devices';
import { childPerms, childSettings } from '../family/rights';
import { isPlan } from '../plans/wording';

type Child = Values & { id: string };

const nameOf = ({ name }: Child) => String(name).trim();

/** What tells that two children are one, the surest sign first. */
const SIGNS: ((one: Child, other: Child) => boolean)[] = [
  (one, other) => one.id === other.id,
  (one, other) =>
    nameOf(one) === nameOf(other) && Boolean(one.birthday) && one.birthday === other.birthday,
  (one, other) => nameOf(one) === nameOf(other),
];

/**
 * Finds the children that both families know: maps those of the family that ends to those of the
 * kept family, each to a different one.
 */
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

/** Statements that replace a child's id, except in the rows that phones share. */
const NAMED_IN = [
  `UPDATE users SET child_id = ? WHERE child_id = ?
     AND id IN (SELECT user_id FROM members WHERE family_id = ?)`,
  'UPDATE OR IGNORE child_settings SET child_id = ? WHERE child_id = ? AND family_id = ?',
  'UPDATE child_aliases SET became = ? WHERE became = ? AND family_id = ?',
  'UPDATE contributions SET child_id = ? WHERE child_id = ? AND family_id = ?',
  'UPDATE statements SET child_id = ? WHERE child_id = ? AND family_id = ?',
  `UPDATE news SET body = json_set(body, '$.child_id', ?)
   WHERE body ->> 'child_id' = ? AND family_id = ?`,
];

type OfFamily = [familyId: string, childId: string];

/**
 * A child that both families know may have a plan in each. If the kept family's plan isn't over
 * yet, it stays, and the other one is deleted.
 */
function endPlan(service: Service, [fromId, gone]: OfFamily, [intoId, kept]: OfFamily): void {
  const { db, now } = service;
  const today = localDate(new Date(now()));
  const lasts = ({ content, created_at: madeAt }: Values) =>
    isPlan(content) && diffDays(String(madeAt), today) < content.days!.length;
  if (!liveRows(db, intoId, 'plans', kept).some(lasts)) return;
  for (const { id, ...plan } of liveRows(db, fromId, 'plans', gone)) {
    writeRow(service, fromId, 'plans', id, plan, { deleted: true });
  }
}

/** Makes one child of two. The rows that name the child are changed later, when they are moved. */
export function joinChildren(service: Service, from: OfFamily, into: OfFamily): void {
  const { db } = service;
  const [[fromId, gone], [intoId, kept]] = [from, into];
  endPlan(service, from, into);
  fillRow(service, intoId, 'children', kept, valuesOf(getRow(db, fromId, 'children', gone)!));
  if (childSettings(service, fromId, gone) && childSettings(service, intoId, kept)) {
    // The child's devices may only do what both families have allowed.
    const perms = childPerms(service, intoId, kept);
    for (const [perm, allowed] of Object.entries(childPerms(service, fromId, gone))) {
      if (!allowed) perms[perm as ChildDevicePerm] = false;
    }
    const sql = 'UPDATE child_settings SET perms = ? WHERE family_id = ? AND child_id = ?';
    db.run(sql, JSON.stringify(perms), intoId, kept);
  }
  if (gone === kept) return;
  // Another family may know a child by the same id, so each statement is limited to one family.
  for (const sql of NAMED_IN) db.run(sql, kept, gone, fromId);
  const alias = 'INSERT OR REPLACE INTO child_aliases (family_id, id, became) VALUES (?, ?, ?)';
  db.run(alias, intoId, gone, kept);
}

/**
 * Makes one account of two for a child that has devices in both homes, and names it as the writer
 * of what both have written. Called after the rows have moved. Their earlier versions keep the old
 * account, as phones do: so a phone that changes such a row doesn't bring that account back.
 */
export function joinAccounts(
  service: Service,
  childId: string,
  fromId: string,
  intoId: string,
): void {
  const { db } = service;
  const [goes, stays] = [fromId, intoId].map((id) => childAccount(service, id, childId));
  if (!goes || !stays || goes === stays) return;
  for (const table of ['contributions', 'news', 'photo_jobs', 'sessions']) {
    db.run(`UPDATE ${table} SET user_id = ? WHERE user_id = ?`, stays, goes);
  }
  const named = 'UPDATE rows SET data = replace(data, ?, ?) WHERE family_id = ? AND instr(data, ?)';
  db.run(named, goes, stays, intoId, goes);
  db.run('DELETE FROM members WHERE user_id = ?', goes);
}
