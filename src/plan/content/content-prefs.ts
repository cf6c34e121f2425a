import { CONTENT_TAGS, type ContentTag, isContentTag } from '@/constants/content-notes';
import { parseJson } from '@/lib/json';
import { newId, rawDb } from '@/store/db';
import { kvDel, kvGet } from '@/store/kv';
import { sync } from '@/sync';

/** Whether a book with one kind of content comes with a notice, or is left out of plans. */
type ContentLevel = 'notify' | 'block';
export type ContentPrefMap = Record<ContentTag, ContentLevel>;

const LEGACY_KEY = 'content_prefs';

interface PrefRow {
  child_id: string | null;
  tag: string;
  level: string;
}

export const defaultPrefs = (): ContentPrefMap =>
  Object.fromEntries(CONTENT_TAGS.map((tag) => [tag, 'notify'])) as ContentPrefMap;

/** The content that plans leave out, in the order of `CONTENT_TAGS`. */
export const blockedTags = (prefs: Partial<ContentPrefMap>): Set<ContentTag> =>
  new Set(CONTENT_TAGS.filter((tag) => prefs[tag] === 'block'));

/**
 * The settings for a child, or with null for the whole family. A child's own setting goes before
 * the family's.
 */
export async function getContentPrefs(childId: string | null = null): Promise<ContentPrefMap> {
  const prefs = defaultPrefs();
  await moveLegacyPrefs();
  const db = await rawDb();
  const rows = await db.getAll<PrefRow>(
    `SELECT child_id, tag, level FROM content_prefs
     WHERE deleted = 0 AND (child_id IS NULL OR child_id = ?)
     ORDER BY child_id IS NOT NULL, rev, rowid`,
    [childId ?? ''],
  );
  for (const { tag, level } of rows) {
    if (isContentTag(tag)) prefs[tag] = level === 'block' ? 'block' : 'notify';
  }
  return prefs;
}

export async function setContentPref(
  tag: ContentTag,
  level: ContentLevel,
  childId: string | null = null,
): Promise<ContentPrefMap> {
  await moveLegacyPrefs();
  await writePref(tag, level, childId);
  void sync();
  return getContentPrefs(childId);
}

/** Two phones may each have made a row for the same tag while offline: one stays. */
async function writePref(
  tag: ContentTag,
  level: ContentLevel,
  childId: string | null,
): Promise<void> {
  const db = await rawDb();
  await db.withTransaction(async (tx) => {
    const [newest, ...others] = await tx.getAll<{ id: string }>(
      `SELECT id FROM content_prefs WHERE tag = ? AND deleted = 0 AND child_id IS ?
       ORDER BY rev DESC, rowid DESC`,
      [tag, childId],
    );
    if (!newest) {
      await tx.run(
        'INSERT INTO content_prefs (id, child_id, tag, level, dirty) VALUES (?, ?, ?, ?, 1)',
        [newId(), childId, tag, level],
      );
      return;
    }
    await tx.run('UPDATE content_prefs SET level = ?, dirty = 1 WHERE id = ?', [level, newest.id]);
    for (const { id } of others) {
      await tx.run('UPDATE content_prefs SET deleted = 1, dirty = 1 WHERE id = ?', [id]);
    }
  });
}

let moving: Promise<void> | null = null;

/** Moves the family's settings, which older versions didn't share, to the shared table. */
const moveLegacyPrefs = (): Promise<void> => (moving ??= moveOnce().catch(() => undefined));

async function moveOnce(): Promise<void> {
  const text = await kvGet(LEGACY_KEY);
  const levels = parseJson(text) as Record<string, unknown> | null;
  if (!text || levels === null || typeof levels !== 'object') return;
  for (const tag of CONTENT_TAGS) {
    if (levels[tag] === 'block') await writePref(tag, 'block', null);
  }
  await kvDel(LEGACY_KEY);
}
