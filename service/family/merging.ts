/*
 * Merges one family into another: books, rows, children, members and accounts. sameChildren runs
 * first and returns which child becomes which, and the later steps use that map to rename
 * children. Where both families hold the same thing, the kept family's version mostly stands. The
 * former family's members are deleted late, because renaming the children's accounts still looks
 * them up there.
 */
import { makeKnown } from '../books/catalogue';
import { type Service } from '../core/service';
import {
  findTwin,
  liveRows,
  nextRev,
  type Row,
  valuesOf,
  withoutEmpty,
  writeRow,
} from '../sync/rows';

/** Children of one name are one child: which of the kept family each of the others becomes. */
function sameChildren(service: Service, fromId: string, intoId: string): Map<string, string> {
  const nameOf = ({ name }: Record<string, unknown>) => String(name).trim();
  const kept = liveRows(service.db, intoId, 'children');
  const same = new Map<string, string>();
  for (const child of liveRows(service.db, fromId, 'children')) {
    const twin = kept.find((one) => nameOf(one) === nameOf(child));
    if (!twin) continue;
    same.set(child.id, twin.id);
    // The kept child's values are spread last and win, its id included. The other child only fills
    // what withoutEmpty has left out.
    const { id, ...known } = { ...child, ...withoutEmpty(twin) };
    writeRow(service, intoId, 'children', id, known);
  }
  return same;
}

/** Moves everything of one family into another, which then holds both shelves. */
export function mergeFamilies(service: Service, fromId: string, intoId: string): void {
  const { db } = service;
  for (const { book_id } of db.all<{ book_id: string }>(
    'SELECT book_id FROM known_books WHERE family_id = ?',
    fromId,
  )) {
    // Changes only books that belong to the former family; others it merely knows keep their
    // owner.
    db.run(
      'UPDATE books SET family_id = ? WHERE id = ? AND family_id = ?',
      intoId,
      book_id,
      fromId,
    );
    makeKnown(db, intoId, book_id);
  }
  const same = sameChildren(service, fromId, intoId);
  for (const row of db.all<Row>('SELECT * FROM rows WHERE family_id = ?', fromId)) {
    const { tab, id, child_id: child } = row;
    const isSame = child !== null && same.has(child);
    // sameChildren has already merged this profile. The row itself goes with the DELETE below.
    if (isSame && tab === 'children') continue;
    const values = { ...valuesOf(row), ...(isSame && { child_id: same.get(child) }) };
    // The values already name the kept child, so a twin is looked for under that id.
    const twin = findTwin(db, intoId, tab, id, values);
    const marks = { deleted: row.deleted === 1, hidden: row.hidden === 1 };
    if (twin) {
      // A live row beats a deleted one: a book that the kept family removed comes back if the
      // other still has it.
      if (twin.deleted && !row.deleted) writeRow(service, intoId, tab, twin.id, values);
    } else if (isSame) {
      // The child's id inside the values has changed, so the row is written anew, with its marks,
      // rather than moved.
      writeRow(service, intoId, tab, id, values, marks);
    } else {
      const sql =
        'UPDATE OR IGNORE rows SET family_id = ?, rev = ? WHERE family_id = ? AND tab = ? AND id = ?';
      // A row that would clash with an existing one stays behind and is deleted after the loop.
      db.run(sql, intoId, nextRev(db), fromId, tab, id);
    }
  }
  db.run('DELETE FROM rows WHERE family_id = ?', fromId);
  // Other families may name a child by the same id: only these two families' things change.
  for (const [gone, kept] of same) {
    db.run(
      `UPDATE users SET child_id = ? WHERE child_id = ?
         AND id IN (SELECT user_id FROM members WHERE family_id = ?)`,
      ...[kept, gone, fromId],
    );
    // Keeps aliases one step long: if a became b, and b now becomes c, a becomes c.
    db.run(
      'UPDATE child_aliases SET became = ? WHERE became = ? AND family_id = ?',
      ...[kept, gone, fromId],
    );
    db.run(
      'INSERT OR REPLACE INTO child_aliases (family_id, id, became) VALUES (?, ?, ?)',
      ...[intoId, gone, kept],
    );
    // If the kept child has settings already, those stand.
    db.run(
      `UPDATE OR IGNORE child_settings SET child_id = ?, family_id = ?
       WHERE child_id = ? AND family_id = ?`,
      ...[kept, intoId, gone, fromId],
    );
  }
  for (const table of ['child_settings', 'child_aliases', 'photos', 'book_aliases', 'news']) {
    db.run(`UPDATE OR IGNORE ${table} SET family_id = ? WHERE family_id = ?`, intoId, fromId);
  }
  // The former owner arrives as an admin, and its admins as members. Somebody in both families
  // keeps their role unless it was member, and is active if the former family had them as active.
  db.run(
    `INSERT INTO members (family_id, user_id, role, relation, status, perms, joined_at)
     SELECT ?, user_id, CASE role WHEN 'owner' THEN 'admin' WHEN 'child' THEN 'child' ELSE 'member' END,
            relation, status, perms, joined_at
     FROM members WHERE family_id = ?
     ON CONFLICT DO UPDATE SET
       role = CASE role WHEN 'member' THEN excluded.role ELSE role END,
       status = CASE excluded.status WHEN 'active' THEN 'active' ELSE status END`,
    intoId,
    fromId,
  );
  db.run('DELETE FROM members WHERE family_id = ?', fromId);
  // Families that had merged into the former one now point to the kept one too, so absorbedBy
  // finds them in one step.
  db.run('UPDATE families SET merged_into = ? WHERE ? IN (id, merged_into)', intoId, fromId);
  db.run('UPDATE users SET family_id = ? WHERE family_id = ?', intoId, fromId);
}
