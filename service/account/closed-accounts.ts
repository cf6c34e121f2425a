import { rmSync } from 'node:fs';
import { join } from 'node:path';

import { type Endings, startLater } from '../core/later';
import { dropPhoto } from '../core/photos';
import { type Service } from '../core/service';
import { absorbedBy } from '../family/families';

const DAY_MS = 86_400_000;
const KEPT_DAYS = 30;
/** Between two steps, other families get their answers. */
const PAUSE_MS = 1000;

/** Called when an account is closed, since nobody can remove its nickname and its picture later. */
export function forgetPerson(service: Service, id: string): void {
  const sql = 'SELECT avatar_url FROM users WHERE id = ?';
  dropPhoto(service, service.db.get<{ avatar_url: string | null }>(sql, id)?.avatar_url);
  service.db.run(`UPDATE users SET display_name = '', avatar_url = NULL WHERE id = ?`, id);
}

const IS_EMPTY = `merged_into IS NULL
  AND NOT EXISTS (SELECT 1 FROM members WHERE family_id = families.id)`;

const OWN = 'family_id IN (SELECT value FROM json_each(?1))';

/** Tables whose rows say only by another table's row whose they are. So they are emptied first. */
export const NAMED_ELSEWHERE: Record<string, string> = {
  import_rows: `import_id IN (SELECT id FROM imports WHERE ${OWN})`,
  unread_photos: `job_id IN (SELECT id FROM photo_jobs WHERE ${OWN})`,
  evaluations: `book_id IN (SELECT id FROM books WHERE ${OWN})`,
  books_without_series: `book_id IN (SELECT id FROM books WHERE ${OWN})`,
  // Reports from an older data file may name only their sender.
  user_reports: `COALESCE(family_id, (SELECT u.family_id FROM users u WHERE u.id = user_id))
    IN (SELECT value FROM json_each(?1))`,
};

const OF_SHARED_BOOK =
  'EXISTS (SELECT 1 FROM books b WHERE b.id = book_id AND b.family_id IS NULL)';

/**
 * What stays of a family, by table: who has signed in and what they have agreed to, and whatever
 * protects other families or what they see of a shared book rests on.
 */
const STAYS: Record<string, string> = {
  users: 'TRUE',
  sessions: 'TRUE',
  earlier_tokens: 'TRUE',
  consents: 'TRUE',
  // If another family types the same title, its book counts as one for adults, too. That doesn't hold
  // for books about which this family has said something itself.
  books: `audience = 'adult' AND instr(COALESCE(insight, waiting), '"parent_report"') = 0
    AND COALESCE(insight, waiting) ->> 'evidence_level' <> 'pages'`,
  contributions: OF_SHARED_BOOK,
  not_sets: OF_SHARED_BOOK,
  // Once two families have reported a word, no child is offered it.
  refused_words: `reason IS NOT NULL AND ${OF_SHARED_BOOK}`,
  // By the number that is printed on this family's copy, others find the shared book.
  rows: `tab = 'family_book_facts' AND deleted = 0 AND data ->> 'field' = 'printed_isbn' AND ${OF_SHARED_BOOK}`,
  // In an older data file, a photo may be the cover of a shared book, and of other families' copies of it.
  photos: `EXISTS (SELECT 1 FROM books b WHERE b.cover_url = path AND (b.${OWN}) IS NOT TRUE)`,
};

/** Erases some of what a family has left behind; false if nothing remains. */
function eraseSome({ db }: Service, families: string): boolean {
  const tables = db.all<{ name: string; key: string; is_named: number }>(
    `SELECT t.name, COALESCE(group_concat(c.name) FILTER (WHERE c.pk > 0), 'rowid') AS key,
       MAX(c.name = 'family_id') AS is_named
     FROM sqlite_schema t JOIN pragma_table_info(t.name) c WHERE t.type = 'table'
     GROUP BY t.name ORDER BY is_named`,
  );
  return tables.some(({ name, key, is_named }) => {
    const goes = is_named && `${OWN} AND (${STAYS[name] ?? 'FALSE'}) IS NOT TRUE`;
    const which = NAMED_ELSEWHERE[name] ?? goes;
    if (!which) return false;
    // All photos at once would stop the service for seconds. They would also need their own size on the
    // disk, because SQLite first writes the zeros that replace them into a second file.
    const most = name.endsWith('photos') ? 1 : 1000;
    const some = `SELECT ${key} FROM ${name} WHERE ${which} LIMIT ${most}`;
    return db.run(`DELETE FROM ${name} WHERE (${key}) IN (${some})`, families) > 0;
  });
}

export const CLOSED_ACCOUNT_ENDINGS: Endings = {
  /**
   * Counts the days on which a family has had no members. The clock of a small machine may be years
   * off after a power cut, so a date would prove nothing.
   */
  'empty-families'(service) {
    const { db } = service;
    startLater(service, 'empty-families', '', DAY_MS);
    // An earlier version kept the nicknames and pictures of closed accounts.
    const known = `SELECT id FROM users WHERE deactivated_at IS NOT NULL
      AND (display_name <> '' OR avatar_url IS NOT NULL)`;
    for (const { id } of db.all<{ id: string }>(known)) forgetPerson(service, id);
    db.run(`UPDATE families SET empty_days = IIF(${IS_EMPTY}, empty_days + 1, 0)
            WHERE empty_days > 0 OR ${IS_EMPTY}`);
    const due = `SELECT id FROM families WHERE empty_days > ${KEPT_DAYS} AND name <> ''`;
    for (const { id } of db.all<{ id: string }>(due)) startLater(service, 'erase-family', id, 0);
  },
  'erase-family'(service, id) {
    const { db, outbox } = service;
    // Whoever runs the service may have brought somebody back meanwhile.
    const isLeft = `SELECT 1 FROM families WHERE id = ? AND empty_days > ${KEPT_DAYS} AND ${IS_EMPTY}`;
    if (!db.get(isLeft, id)) return;
    const families = [id, ...absorbedBy(service, id)];
    if (eraseSome(service, JSON.stringify(families))) {
      return startLater(service, 'erase-family', id, PAUSE_MS);
    }
    for (const one of families) {
      db.run(`UPDATE books SET cover_url = NULL WHERE family_id = ?`, one);
      // Without its name, a family counts as erased.
      db.run(`UPDATE families SET name = '' WHERE id = ?`, one);
      if (outbox) rmSync(join(outbox, `shelf-${one}.xlsx`), { force: true });
    }
  },
};

/** Called at each start. Also finds the families that were closed before there was such a count. */
export function countEmptyDays(service: Service): void {
  const { db, now } = service;
  // If the clock was ahead when the next count was noted, that would only come after years.
  const soon = `SELECT 1 FROM later WHERE kind = 'empty-families' AND due <= ?`;
  if (!db.get(soon, now() + DAY_MS)) startLater(service, 'empty-families', '', DAY_MS);
}
