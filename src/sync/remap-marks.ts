import { type Sql } from '@/store/db';
import { kvDel } from '@/store/kv';

import { type BookRemap } from './slots';

/**
 * What this phone has noted of books, under their ids or among others. `cover_edit:` is none of them: it
 * names a file, which stays where it is.
 */
const MARKS = [
  'celebrated_book_',
  'milestones_seen_',
  'reaction_skipped_',
  'related_books:',
  'school_next:',
  'set_hint_dismissed_',
  'set_hint_seen_',
  'wish_not_same_',
  'wish_other_editions',
];
const IS_MARK = MARKS.map((prefix) => `key GLOB '${prefix}*'`).join(' OR ');

/** Marks go along with their books. Where both books have one, the later holds. */
export async function remapMarks(tx: Sql, remaps: BookRemap[]): Promise<void> {
  if (remaps.length === 0) return;
  const ids = new Map(remaps.map(({ from, to }) => [from, to]));
  const renamed = (text: string) => text.replace(/[^_:"]+/g, (word) => ids.get(word) ?? word);
  const marks = await tx.getAll<{ key: string; value: string }>(
    `SELECT key, value FROM kv WHERE ${IS_MARK}`,
  );
  const moved = marks.filter(({ key, value }) => renamed(key) !== key || renamed(value) !== value);
  for (const { key } of moved) await kvDel(key, tx);
  for (const { key, value } of moved) {
    await tx.run(
      `INSERT INTO kv (key, value) VALUES (?, ?)
       ON CONFLICT (key) DO UPDATE SET value = MAX(value, excluded.value)`,
      [renamed(key), renamed(value)],
    );
  }
}
