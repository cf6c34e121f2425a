import { makeKnown } from '../books/catalogue';
import { type Service } from '../core/service';
import { nextRev, type Row, valuesOf, writeRow } from '../sync/rows';

/** Moves everything of one family into another, which then holds both shelves. */
export function mergeFamilies(service: Service, fromId: string, intoId: string): void {
  const { db } = service;
  for (const { book_id } of db.all<{ book_id: string }>(
    'SELECT book_id FROM known_books WHERE family_id = ?',
    fromId,
  )) {
    db.run(
      'UPDATE books SET family_id = ? WHERE id = ? AND family_id = ?',
      intoId,
      book_id,
      fromId,
    );
    makeKnown(db, intoId, book_id);
  }
  for (const row of db.all<Row>('SELECT * FROM rows WHERE family_id = ?', fromId)) {
    const sql = `SELECT * FROM rows WHERE family_id = ? AND tab = 'family_books' AND book_id = ?`;
    const twin = row.tab === 'family_books' && db.get<Row>(sql, intoId, row.book_id);
    if (!twin) {
      const rev = nextRev(db);
      db.run(
        'UPDATE OR IGNORE rows SET family_id = ?, rev = ? WHERE family_id = ? AND tab = ? AND id = ?',
        intoId,
        rev,
        fromId,
        row.tab,
        row.id,
      );
    } else if (twin.deleted && !row.deleted) {
      writeRow(service, intoId, 'family_books', twin.id, valuesOf(row));
    }
  }
  db.run('DELETE FROM rows WHERE family_id = ?', fromId);
  for (const table of ['child_settings', 'photos', 'book_aliases', 'news']) {
    db.run(`UPDATE OR IGNORE ${table} SET family_id = ? WHERE family_id = ?`, intoId, fromId);
  }
  db.run(
    `INSERT OR IGNORE INTO members (family_id, user_id, role, relation, status, perms, joined_at)
     SELECT ?, user_id, CASE role WHEN 'child' THEN 'child' ELSE 'member' END,
            relation, status, perms, joined_at
     FROM members WHERE family_id = ?`,
    intoId,
    fromId,
  );
  db.run('DELETE FROM members WHERE family_id = ?', fromId);
  db.run('UPDATE families SET merged_into = ? WHERE id = ?', intoId, fromId);
  db.run('UPDATE users SET family_id = ? WHERE family_id = ?', intoId, fromId);
}
