import { type Sql } from '@/store/db';
import { kvDel } from '@/store/kv';

import { type BookRemap } from './slots';

/**
 * Marks in `kv` that contain ids of books, in their key or their value. `cover_edit:` isn't listed:
 * its key also names a file, which keeps its name.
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

/**
 * Gives marks the new ids of their books. If both books have the same mark, the later one stays.
 */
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
