import { type Book } from './books';
import { getDb, newId, type Sql } from './db';
import { inTransaction } from './in-transaction';

/** What the family can say of its own copy. */
export type FactField = 'text_form' | 'language_of_text' | 'scanned_isbn';

/** What is known of the family's own copy. */
export interface CopyFacts {
  /** The number that is printed on it. */
  scannedIsbn: string | null;
  /** Where a list of read books came from that had this one. */
  readBefore: string | null;
}

export async function getCopyFacts(
  book: Pick<Book, 'id' | 'isbn' | 'printed_isbn'>,
): Promise<CopyFacts> {
  const db = await getDb();
  const facts = await db.getAll<{ field: string; value: string }>(
    `SELECT field, value FROM family_book_facts
     WHERE book_id = ? AND field IN ('printed_isbn', 'read_before') AND deleted = 0
     ORDER BY rev, rowid`,
    [book.id],
  );
  const told = (name: string) => facts.find(({ field }) => field === name)?.value || null;
  return {
    scannedIsbn: told('printed_isbn') || book.printed_isbn || book.isbn || null,
    readBefore: told('read_before'),
  };
}

/** States a fact about the family's copy; null goes back to what the catalogue says. */
export async function setFamilyFact(
  bookId: string,
  field: FactField,
  value: string | null,
  tx?: Sql,
): Promise<void> {
  await inTransaction(tx, async (db) => {
    // Two phones may have stated it apart; one row is left.
    const [first, ...others] = await db.getAll<{ id: string }>(
      `SELECT id FROM family_book_facts WHERE book_id = ? AND field = ? AND deleted = 0
       ORDER BY rowid`,
      [bookId, field],
    );
    const gone = value === null && first ? [first, ...others] : others;
    if (value !== null && first) {
      await db.run(`UPDATE family_book_facts SET value = ?, dirty = 1 WHERE id = ?`, [
        value,
        first.id,
      ]);
    } else if (value !== null) {
      await db.run(
        `INSERT INTO family_book_facts (id, book_id, field, value, dirty) VALUES (?, ?, ?, ?, 1)`,
        [newId(), bookId, field, value],
      );
    }
    if (gone.length === 0) return;
    await db.run(
      `UPDATE family_book_facts SET deleted = 1, dirty = 1
       WHERE id IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(gone.map((row) => row.id))],
    );
  });
}
