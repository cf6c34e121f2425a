import { getDb, newId } from './db';
import { untilChange } from './until-change';

/** What the family can say of its own copy. */
export type FactField = 'text_form' | 'language_of_text' | 'scanned_isbn';

/**
 * What is known of the family's own copy, by field. Of several rows for a field, the one with the
 * lowest revision counts: it comes last and replaces the others. Callers that ask for different
 * facts share one query.
 */
export const factsOfCopy = untilChange(async (bookId: string) => {
  const db = await getDb();
  const facts = await db.getAll<{ field: string; value: string }>(
    `SELECT field, value FROM family_book_facts WHERE book_id = ? AND deleted = 0
     ORDER BY rev DESC, rowid DESC`,
    [bookId],
  );
  return new Map(facts.map(({ field, value }) => [field, value]));
});

/** States a fact about the family's copy; null goes back to what the catalogue says. */
export async function setFamilyFact(
  bookId: string,
  field: FactField,
  value: string | null,
): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    // Two phones may each have made a row for this fact before they synced. One row is kept.
    const [first, ...others] = await tx.getAll<{ id: string }>(
      `SELECT id FROM family_book_facts WHERE book_id = ? AND field = ? AND deleted = 0
       ORDER BY rowid`,
      [bookId, field],
    );
    const gone = value === null && first ? [first, ...others] : others;
    if (value !== null && first) {
      await tx.run(`UPDATE family_book_facts SET value = ?, dirty = 1 WHERE id = ?`, [
        value,
        first.id,
      ]);
    } else if (value !== null) {
      await tx.run(
        `INSERT INTO family_book_facts (id, book_id, field, value, dirty) VALUES (?, ?, ?, ?, 1)`,
        [newId(), bookId, field, value],
      );
    }
    if (gone.length === 0) return;
    await tx.run(
      `UPDATE family_book_facts SET deleted = 1, dirty = 1
       WHERE id IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(gone.map((row) => row.id))],
    );
  });
}
