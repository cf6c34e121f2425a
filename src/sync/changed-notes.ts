import { type PulledRow, type SyncResponse } from '@/api/wire/sync';
import { type Sql } from '@/store/db';
import { type FamilyNote, updateFamilyNote } from '@/store/family-notes';

/**
 * Notes whose new words would get lost: the service hasn't accepted them, and its answer says that
 * the note is deleted. Either somebody has deleted it, or the service has refused it.
 */
export async function notesLost(tx: Sql, { changes, push_revs: taken }: SyncResponse) {
  const rows = (changes?.family_notes ?? []) as PulledRow[];
  const gone = new Map(
    rows.flatMap((row) =>
      row.deleted && !taken?.[`family_notes:${row.id}`] ? [[row.id, row] as const] : [],
    ),
  );
  if (gone.size === 0) return [];
  const changed = await tx.getAll<FamilyNote>(
    `SELECT * FROM family_notes
     WHERE dirty = 1 AND deleted = 0 AND id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify([...gone.keys()])],
  );
  // If the deleted note already had these words, they are just what somebody wanted to delete.
  return changed.filter(({ id, body }) => !gone.get(id)!.rev || gone.get(id)!.body !== body);
}

/** Keeps the new words: if the old note was deleted, `updateFamilyNote` makes a new one of them. */
export async function keepWords(tx: Sql, notes: FamilyNote[]): Promise<void> {
  for (const { id, body, child_id, show_in_coread: first } of notes) {
    // A refused note stays as it is, and waits until its writer may leave notes again.
    await tx.run(`UPDATE family_notes SET deleted = 0 WHERE id = ? AND rev = 0`, [id]);
    await updateFamilyNote(id, { body, child_id, show_in_coread: first === 1 }, tx);
  }
}
