import { localDateTime } from '@/lib/day';
import { normWork } from '@/lib/same-work';

import { getDb, newId, type Sql } from './db';
import { patchRow, tombstone } from './patch';
import { TABLES } from './schema';
import { untilChange } from './until-change';

export interface Child {
  id: string;
  name: string;
  birthday: string | null;
  gender: 'girl' | 'boy' | null;
  /** Written by the service and only mirrored here. */
  avatar_url: string | null;
  /** Null in old rows. A new child gets the number after the last one. */
  sort_order: number | null;
}

/** The columns that the app fills in by itself. All others are asked of the parents. */
const NOT_ASKED = [
  'id',
  'avatar_url',
  'sort_order',
  'created_at',
  'rev',
  'dirty',
  'deleted',
] as const satisfies (keyof typeof TABLES.children)[];
type Asked = Exclude<keyof typeof TABLES.children, (typeof NOT_ASKED)[number]>;
const ASKED = Object.keys(TABLES.children).filter(
  (name): name is Asked => !(NOT_ASKED as readonly string[]).includes(name),
);

/** What parents say of a child. */
export type ChildProfile = Pick<Child, Asked>;

/**
 * The order of children everywhere in the app, as SQL for a table or alias of this name. SQLite
 * puts children without a `sort_order` first.
 */
export const childOrder = (table: string) =>
  `${table}.sort_order, ${table}.created_at, ${table}.rowid`;

/** Nearly every page asks for the children, so all of them share one list. */
export const listChildren = untilChange(async (): Promise<readonly Child[]> => {
  const db = await getDb();
  return db.getAll<Child>(
    `SELECT id, ${ASKED.join(', ')}, avatar_url, sort_order FROM children
     WHERE deleted = 0 ORDER BY ${childOrder('children')}`,
  );
});

export const countChildren = async (): Promise<number> => (await listChildren()).length;

/** Fields that are left out stay as they are, if the child exists already. */
type ChildInput =
  | ({ id?: undefined } & Pick<Child, 'name' | 'birthday'> & Partial<ChildProfile>)
  | ({ id: string } & Partial<ChildProfile>);

/**
 * The deleted profile of a child with this name, in capitals or not. It may have been deleted by
 * mistake, or by the child. Whoever adds the child again gets this profile back, and with it all
 * that the child has read.
 */
async function findFormer(tx: Sql, name: string): Promise<string | undefined> {
  const formers = await tx.getAll<{ id: string; name: string }>(
    `SELECT id, name FROM children WHERE deleted = 1
     ORDER BY (SELECT COUNT(*) FROM reading_logs WHERE child_id = children.id) DESC`,
  );
  return formers.find((former) => normWork(former.name) === normWork(name))?.id;
}

/** Changes a child, or creates one at the end of the order. */
export async function upsertChild(child: ChildInput): Promise<string> {
  const profile = Object.fromEntries(ASKED.map((name) => [name, child[name]]));
  if (child.id !== undefined) {
    await patchRow(await getDb(), 'children', child.id, profile);
    return child.id;
  }
  const db = await getDb();
  return db.withTransaction(async (tx) => {
    const made = (await findFormer(tx, child.name)) ?? newId();
    await tx.run(
      `INSERT INTO children (id, name, sort_order, created_at)
       VALUES (?, ?, (SELECT COALESCE(MAX(sort_order) + 1, 0) FROM children WHERE deleted = 0), ?)
       ON CONFLICT (id) DO UPDATE SET deleted = 0, sort_order = excluded.sort_order`,
      [made, child.name, localDateTime()],
    );
    // What is left empty stays as it was in the former profile.
    const said = Object.entries(profile).filter(([, value]) => value !== null);
    await patchRow(tx, 'children', made, Object.fromEntries(said));
    // What was read before the family had any child's profile belongs to its first child.
    await tx.run(
      `UPDATE reading_logs SET child_id = ?, dirty = 1 WHERE child_id IS NULL AND deleted = 0
         AND NOT EXISTS (SELECT 1 FROM children WHERE deleted = 0 AND id <> ?)`,
      [made, made],
    );
    return made;
  });
}

export async function reorderChildren(ids: string[]): Promise<void> {
  const db = await getDb();
  await db.run(
    `UPDATE children SET sort_order = wanted.key, dirty = 1 FROM json_each(?) wanted
     WHERE children.id = wanted.value AND deleted = 0 AND sort_order IS NOT wanted.key`,
    [JSON.stringify(ids)],
  );
}

/** Stores a change of the avatar that the service has already made, so nothing has to be sent. */
export async function setChildAvatarLocal(id: string, avatarUrl: string | null): Promise<void> {
  const db = await getDb();
  await db.run(`UPDATE children SET avatar_url = ? WHERE id = ?`, [avatarUrl, id]);
}

/** The child's readings, plans and wishes stay. */
export async function deleteChild(id: string): Promise<void> {
  await tombstone(await getDb(), 'children', id);
}
