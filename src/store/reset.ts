import { type SqlConnection } from '@/platform/sqlite';

import { schemaScript, SYNCED_TABLES, TABLE_NAMES, type TableName } from './schema';

/** Keys that survive every wipe: settings of the phone, and marks of what must not happen twice. */
const RESET_KEEP_KEYS = [
  'server_url',
  'ui_lang',
  'content_lang',
  'auth_config_cache',
  'cover_cdn',
  'family_invites_seen',
  'appearance',
  'sync_repull_gen',
  'name_resets_seen',
  'complaint_updates_seen',
  'feedback_reply_seen',
  'credential_changes_seen',
  'builtin_copy',
  'content_prefs',
  'store_review_since',
  'store_review_last_ask',
  'reading_reminder',
  'reading_reminder_asked',
  'privacy_consent',
  'age_gate',
  'child_profile_consent',
  'shelf_view',
] as const;

/** Who the data belongs to: kept when the same family downloads it again. */
const RESET_IDENTITY_KEYS = [
  'user_id',
  'active_family_id',
  'my_membership_status',
  'my_perms',
  'my_child_id',
  'family_members',
  'family_child_accounts',
  'family_name',
  'my_families',
  'current_child_id',
  'merge_incoming_seen',
  'joined_by_invite',
];

/** Keys with these beginnings survive every wipe, too. Most contain an id, such as a child's. */
const RESET_KEEP_PREFIXES = [
  'celebrated_',
  'celebrate_reset_',
  'reaction_skipped_',
  'wish_not_same_',
  'inbox_feed_v2:',
  'milestones_seen_',
  'month_report_',
  'set_hint_dismissed_',
  'set_hint_seen_',
  'plan_style_seen_',
  'plan_entry_dismissed_',
  'broadcasts_seen:',
  'inbox_pins_v1:',
  'bulletins_played:',
  'inventory_ask_location:',
] as const;

/** A key that survives every wipe, as one has to for whatever the user is told only once. */
export type LastingKey =
  (typeof RESET_KEEP_KEYS)[number] | `${(typeof RESET_KEEP_PREFIXES)[number]}${string}`;

/** Work under way that only this phone knows of. */
const WORK_KEYS = [
  'analysis_watch',
  'box_regroup',
  'child_shelf_out',
  'coread_timer',
  'cover_jobs',
  'covers_in_hand',
  'former_book_ids',
  'identify_watch',
  'import.watch',
  'naming_photos',
  'owed_readings',
  'page_evidence',
  'placeholder_retirements',
  'proposal_watch',
  'report_outbox',
  'scan_drafts',
  'set_photo.jobs',
  'waiting_scans',
] as const;
export type WorkKey = (typeof WORK_KEYS)[number];

/** Kept while the family changes: an app that is closed halfway still knows whose data it holds. */
const OWNER_KEYS = ['user_id', 'active_family_id'];
const WORK_PREFIXES = ['cover_edit:', 'page_photo:', 'page_shots:'];
const WORK_TABLES: TableName[] = ['books', 'location_photos', 'page_evidence_drafts', 'scan_shots'];

export interface Keeps {
  /** The same family downloads its data again. */
  keepIdentity?: boolean;
  /** The old user and family stay noted until the caller has written the new ones. */
  keepOwner?: boolean;
  /** The family has become part of another one, and its work goes on there. */
  keepWork?: boolean;
}

const UNSENT = SYNCED_TABLES.map((table) => `SELECT 1 FROM ${table} WHERE dirty > 0`).join(
  ' UNION ALL ',
);

/** Whether any change of the family's data waits to be sent. */
export const hasUnsent = async (db: SqlConnection): Promise<boolean> =>
  (await db.getFirst(UNSENT)) !== null;

/**
 * Empties the library and forgets the sync cursors. Call it in a transaction: if the rows went and
 * a cursor stayed, the next sync would only bring newer rows, and the others would never come back.
 */
export async function resetTables(
  tx: SqlConnection,
  { keepIdentity, keepOwner, keepWork }: Keeps,
): Promise<void> {
  const stays: TableName[] = ['kv', ...(keepWork ? WORK_TABLES : [])];
  const goes = TABLE_NAMES.filter((table) => !stays.includes(table));
  await tx.exec(goes.map((table) => `DROP TABLE IF EXISTS ${table};`).join('\n'));
  await tx.exec(schemaScript());
  // Books that the service doesn't know yet stay, because the kept work refers to them. The next
  // sync gives these books the service's ids, in the work as well.
  if (keepWork) await tx.run(`DELETE FROM books WHERE pending = 0`);
  await tx.run(
    `DELETE FROM kv WHERE key NOT IN (SELECT value FROM json_each(?))
       AND NOT EXISTS (SELECT 1 FROM json_each(?) kept WHERE kv.key LIKE kept.value || '%')`,
    [
      JSON.stringify([
        ...RESET_KEEP_KEYS,
        ...(keepIdentity ? RESET_IDENTITY_KEYS : []),
        ...(keepOwner || keepWork ? OWNER_KEYS : []),
        ...(keepWork ? WORK_KEYS : []),
      ]),
      JSON.stringify([...RESET_KEEP_PREFIXES, ...(keepWork ? WORK_PREFIXES : [])]),
    ],
  );
}
