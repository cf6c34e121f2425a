import { findEqualBooks, joinEqualBooks } from '../books/same-book/equal-books';
import { findEditions, joinEditions } from '../books/same-book/any-edition';
import { joinShelfRows } from '../books/shelf';
import { leavePhotoLater } from '../core/leave-photo';
import { findTwin, getRow, nextRev, type Row, type Values, valuesOf, writeRow } from '../core/rows';
import { type Service } from '../core/service';
import { findSameChildren, joinAccounts, joinChildren } from './same-children';

/** What comes along as it is. What both families have stays once. */
const MOVED = [
  'badges',
  'book_aliases',
  'books',
  'child_aliases',
  'child_settings',
  'contributions',
  'cover_samples',
  'imports',
  'isbn_cases',
  'news',
  'not_sets',
  'photo_jobs',
  'photos',
  'refused_words',
  'row_versions',
  'statements',
  'user_reports',
  'volume_reports',
];

/** Moves everything of one family into another, which then holds both shelves. */
export function mergeFamilies(service: Service, fromId: string, intoId: string): void {
  const { db } = service;
  const equalBooks = findEqualBooks(service, fromId, intoId);
  const editions = [
    ...findEditions(service, fromId, intoId),
    ...findEditions(service, intoId, fromId),
  ];
  const sameChildren = findSameChildren(service, fromId, intoId);
  for (const [gone, kept] of sameChildren) joinChildren(service, [fromId, gone], [intoId, kept]);

  // Both families may still wait for what the same photo says.
  db.run(
    `UPDATE photo_jobs SET sha = id WHERE family_id = ? AND EXISTS
       (SELECT 1 FROM photo_jobs other WHERE other.family_id = ? AND other.kind = photo_jobs.kind
          AND other.about = photo_jobs.about AND other.sha = photo_jobs.sha)`,
    ...[fromId, intoId],
  );
  for (const table of MOVED) {
    db.run(`UPDATE OR IGNORE ${table} SET family_id = ? WHERE family_id = ?`, intoId, fromId);
    db.run(`DELETE FROM ${table} WHERE family_id = ?`, fromId);
  }
  // Work that is under way may name its family.
  db.run(
    'UPDATE OR IGNORE later SET about = replace(about, ?, ?) WHERE instr(about, ?)',
    ...[fromId, intoId, fromId],
  );
  db.run('UPDATE evaluations SET payer = ? WHERE payer = ?', intoId, fromId);

  // What came as one change goes on as one: all at once, they might be more than an answer holds.
  const changes = 'SELECT DISTINCT rev FROM known_books WHERE family_id = ? ORDER BY rev';
  const known =
    'UPDATE OR IGNORE known_books SET family_id = ?, rev = ? WHERE family_id = ? AND rev = ?';
  for (const { rev } of db.all<{ rev: number }>(changes, fromId)) {
    db.run(known, intoId, nextRev(db), fromId, rev);
  }
  db.run('DELETE FROM known_books WHERE family_id = ?', fromId);
  moveRows(service, fromId, intoId, sameChildren);
  for (const kept of sameChildren.values()) joinAccounts(service, kept, fromId, intoId);
  for (const pair of equalBooks) joinEqualBooks(service, intoId, pair);
  joinEditions(service, intoId, editions);
  moveMembers(service, fromId, intoId);
  db.run('UPDATE families SET merged_into = ? WHERE ? IN (id, merged_into)', intoId, fromId);
}

/** A phone that had the book under a row of its own may send that again: it goes on in the joined one. */
const KEEP_SENT = `INSERT OR IGNORE INTO row_versions (family_id, tab, id, rev, deleted, data, sent_as)
  SELECT family_id, tab, ?, rev, deleted, data, sent_as FROM row_versions
  WHERE family_id = ? AND tab = ? AND id = ? AND sent_as IS NOT NULL`;

/** What phones share. A book keeps one place on the shelf, and a child one set of goals. */
function moveRows(
  service: Service,
  fromId: string,
  intoId: string,
  sameChildren: Map<string, string>,
): void {
  const { db } = service;
  // Phones of this family know its rows as they stand now.
  db.run(
    `INSERT OR IGNORE INTO row_versions (family_id, tab, id, rev, deleted, data)
     SELECT ?, tab, id, rev, deleted, data FROM rows WHERE family_id = ?`,
    ...[intoId, fromId],
  );
  const all = 'DELETE FROM rows WHERE family_id = ? RETURNING *';
  const rows = db.all<Row>(all, fromId).sort((one, other) => one.rev - other.rev);
  for (const row of rows) {
    const { tab, id } = row;
    const kept = sameChildren.get(row.child_id ?? '');
    const values: Values = { ...valuesOf(row), ...(kept && { child_id: kept }) };
    // Where both families have one, the kept family's stays.
    leavePhotoLater(service, values.avatar_url ?? values.cover_url);
    if (kept && tab === 'children') continue;
    // What either family has blocked stays blocked for the children of both.
    const isOwn = row.child_id && !kept;
    if (tab === 'content_prefs' && values.level !== 'block' && !isOwn) continue;
    const marks = { deleted: row.deleted === 1, hidden: row.hidden === 1 };
    const twin = getRow(db, intoId, tab, id) ?? findTwin(db, intoId, tab, id, values);
    if (!twin) writeRow(service, intoId, tab, id, values, marks);
    else if (tab === 'family_books') {
      joinShelfRows(service, intoId, twin, row);
      db.run(KEEP_SENT, twin.id, intoId, tab, id);
    } else if (twin.deleted && !row.deleted) writeRow(service, intoId, tab, twin.id, values, marks);
  }
}

/** The absorbed family's owner becomes an admin, everybody else a member. */
function moveMembers({ db }: Service, fromId: string, intoId: string): void {
  db.run(
    `INSERT INTO members (family_id, user_id, role, relation, status, perms, joined_at)
     SELECT ?, user_id, CASE role WHEN 'owner' THEN 'admin' WHEN 'child' THEN 'child' ELSE 'member' END,
            relation, status, perms, joined_at
     FROM members WHERE family_id = ?
     ON CONFLICT DO UPDATE SET
       role = CASE role WHEN 'member' THEN excluded.role ELSE role END,
       relation = COALESCE(NULLIF(relation, ''), excluded.relation),
       status = CASE excluded.status WHEN 'active' THEN 'active' ELSE status END`,
    intoId,
    fromId,
  );
  db.run('DELETE FROM members WHERE family_id = ?', fromId);
  // An invitation from before would let them in again, whoever sends them away.
  db.run(
    `DELETE FROM invites WHERE family_id = ?
       AND user_id IN (SELECT user_id FROM members WHERE family_id = invites.family_id)`,
    intoId,
  );
  db.run('UPDATE users SET family_id = ? WHERE family_id = ?', intoId, fromId);
}
