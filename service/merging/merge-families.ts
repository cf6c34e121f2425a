import { findEqualBooks, joinEqualBooks } from '../books/same-book/equal-books';
import { findEditions, joinEditions } from '../books/same-book/any-edition';
import { joinShelfRows } from '../books/shelf';
import { leavePhotoLater } from '../core/leave-photo';
import { findTwin, getRow, nextRev, type Row, type Values, valuesOf, writeRow } from '../core/rows';
import { type Service } from '../core/service';
import { findSameChildren, joinAccounts, joinChildren } from './same-children';

/**
 * Tables whose rows just get the kept family's id. If both families have the same row, that of the
 * kept family stays.
 */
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

  // Both families may have sent the same photo, and still wait for the service to read it. With equal
  // values of `sha`, one of the two jobs would be deleted below.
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
  // Work that is under way may name the family by its id.
  db.run(
    'UPDATE OR IGNORE later SET about = replace(about, ?, ?) WHERE instr(about, ?)',
    ...[fromId, intoId, fromId],
  );
  db.run('UPDATE evaluations SET payer = ? WHERE payer = ?', intoId, fromId);

  // Books that share a revision get a new one together. If all books got the same one, they might be
  // more than an answer to a sync can hold.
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

/**
 * If a phone's row differs from the family's, the phone's is kept as a version of the family's row,
 * with `sent_as`. When two shelf rows of one book are joined, these versions are copied to the row
 * that stays. Otherwise a phone that sends its row again might undo later changes.
 */
const KEEP_SENT = `INSERT OR IGNORE INTO row_versions (family_id, tab, id, rev, deleted, data, sent_as)
  SELECT family_id, tab, ?, rev, deleted, data, sent_as FROM row_versions
  WHERE family_id = ? AND tab = ? AND id = ? AND sent_as IS NOT NULL`;

/**
 * Moves the rows that phones share. A book that both families have keeps one row on the shelf, and
 * a child that both know keeps one row of goals.
 */
function moveRows(
  service: Service,
  fromId: string,
  intoId: string,
  sameChildren: Map<string, string>,
): void {
  const { db } = service;
  // The phones of the family that ends know its rows as they are now. These versions are kept, so
  // that later changes by these phones can be merged.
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
    // If both families have a picture of the same child or book, that of the kept family stays. The
    // other one is deleted after some days.
    leavePhotoLater(service, values.avatar_url ?? values.cover_url);
    if (kept && tab === 'children') continue;
    // What either family has blocked stays blocked for the children of both. Milder settings only
    // come along for children that the kept family doesn't know.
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

/** The owner of the family that ends becomes an admin, and its other grown-ups become members. */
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
  // Some of them may still have an invitation to the kept family. If they were removed later, they
  // could come back with it.
  db.run(
    `DELETE FROM invites WHERE family_id = ?
       AND user_id IN (SELECT user_id FROM members WHERE family_id = invites.family_id)`,
    intoId,
  );
  db.run('UPDATE users SET family_id = ? WHERE family_id = ?', intoId, fromId);
}
