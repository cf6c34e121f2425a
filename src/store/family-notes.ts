import { changedIn } from '@/lib/changed-in';

import { getDb, newId, type Sql } from './db';
import { inTransaction } from './in-transaction';
import { patchRow, tombstone } from './patch';
import { currentSigner } from './signer';

/** A note that somebody has written about a book. */
export interface FamilyNote {
  id: string;
  book_id: string;
  /** Null when the note is about all children. */
  child_id: string | null;
  user_id: string | null;
  user_name: string | null;
  body: string;
  /** 1: comes first when somebody opens reading mode for the book. */
  show_in_coread: number;
  /** For a note from a child's own device: 0 once the child has shared it. It can't be unshared. */
  private: number | null;
  created_at: string;
}

export async function addFamilyNote(
  bookId: string,
  body: string,
  showInCoread: boolean,
  childId: string | null = null,
  shareNow = false,
  tx?: Sql,
): Promise<string> {
  const db = tx ?? (await getDb());
  const id = newId();
  const signer = await currentSigner(tx);
  await db.run(
    `INSERT INTO family_notes
       (id, book_id, child_id, user_id, user_name, body, show_in_coread, private, dirty)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, 1)`,
    [
      id,
      bookId,
      childId,
      signer.userId,
      signer.userName,
      body.trim(),
      showInCoread ? 1 : 0,
      shareNow ? 0 : null,
    ],
  );
  return id;
}

/** The fields of a note that the user has changed in its form. */
export const changedInNote = (
  note: FamilyNote,
  form: { body: string; child_id: string | null; show_in_coread: boolean },
) => changedIn(form, { ...note, show_in_coread: note.show_in_coread === 1 });

/**
 * Changes a note. If another phone has deleted it in the meantime, a new text becomes a new note,
 * so that it isn't lost.
 */
export async function updateFamilyNote(
  id: string,
  patch: { body?: string; child_id?: string | null; show_in_coread?: boolean; share?: boolean },
  tx?: Sql,
): Promise<void> {
  const { body, child_id, show_in_coread: show, share } = patch;
  await inTransaction(tx, async (db) => {
    const gone = await db.getFirst<FamilyNote>(
      `SELECT * FROM family_notes WHERE id = ? AND deleted = 1`,
      [id],
    );
    let noteId = id;
    if (gone && body !== undefined) {
      const { book_id, body: before, show_in_coread: first, child_id: about } = gone;
      noteId = await addFamilyNote(book_id, before, first === 1, about, gone.private === 0, db);
    }
    await patchRow(db, 'family_notes', noteId, {
      body: body?.trim(),
      child_id,
      show_in_coread: show === undefined ? undefined : show ? 1 : 0,
      private: share ? 0 : undefined,
    });
  });
}

export async function deleteFamilyNote(id: string): Promise<void> {
  await tombstone(await getDb(), 'family_notes', id);
}

/** The notes on a book; for a volume, `extraIds` adds those on its sets. */
export async function listFamilyNotes(
  bookId: string,
  extraIds: string[] = [],
): Promise<FamilyNote[]> {
  const db = await getDb();
  return db.getAll<FamilyNote>(
    `SELECT id, book_id, child_id, user_id, user_name, body, show_in_coread, private, created_at
     FROM family_notes WHERE deleted = 0 AND book_id IN (SELECT value FROM json_each(?))
     ORDER BY created_at DESC, rowid DESC`,
    [JSON.stringify([bookId, ...extraIds])],
  );
}

/** The notes that come first when somebody opens reading mode for the book. */
export const listCoreadNotes = async (bookId: string): Promise<FamilyNote[]> =>
  (await listFamilyNotes(bookId)).filter((note) => note.show_in_coread === 1);
