import { type PulledRow, type SyncResponse } from '@/api/wire/sync';
import { type Sql } from '@/store/db';
import { type FamilyNote, updateFamilyNote } from '@/store/family-notes';

/** Notes that were rewritten here, and that the service has no more, or has never taken. */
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
  // Words that the service had are those that somebody has deleted.
  return changed.filter(({ id, body }) => !gone.get(id)!.rev || gone.get(id)!.body !== body);
}

/** What somebody has just written is no more lost than if the phone had known. */
export async function keepWords(tx: Sql, notes: FamilyNote[]): Promise<void> {
  for (const { id, body, child_id, show_in_coread: first } of notes) {
    // One that was refused waits until its writer may leave notes again.
    await tx.run(`UPDATE family_notes SET deleted = 0 WHERE id = ? AND rev = 0`, [id]);
    await updateFamilyNote(id, { body, child_id, show_in_coread: first === 1 }, tx);
  }
}
