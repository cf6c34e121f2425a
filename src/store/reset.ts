import { type SqlConnection } from '@/platform/sqlite';

import { schemaScript, SYNCED_TABLES, TABLE_NAMES, type TableName } from './schema';

/** What belongs to the phone, or must not happen twice, survives every wipe. */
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
];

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

/** Marks that carry the user, child or book in their key. */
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
];

/** Work that is under way on this phone, which alone knows of it. */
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

/** An app that ends in the middle of a change of family still knows whose it was. */
const OWNER_KEYS = ['user_id', 'active_family_id'];
const WORK_PREFIXES = ['cover_edit:', 'page_photo:', 'page_shots:'];
const WORK_TABLES: TableName[] = ['books', 'location_photos', 'page_evidence_drafts', 'scan_shots'];

export interface Keeps {
  /** The same family downloads its data again. */
  keepIdentity?: boolean;
  /** The caller notes afterwards whose the phone is now. */
  keepOwner?: boolean;
  /** The family has become part of another one, and its work goes on there. */
  keepWork?: boolean;
}

const UNSENT = SYNCED_TABLES.map((table) => `SELECT 1 FROM ${table} WHERE dirty > 0`).join(
  ' UNION ALL ',
);

/** Whether a family's row waits to be sent. */
export const hasUnsent = async (db: SqlConnection): Promise<boolean> =>
  (await db.getFirst(UNSENT)) !== null;

/**
 * Empties the library and forgets the sync cursors with it, so call it in one transaction: a cursor
 * that outlived its rows would never bring them back.
 */
export async function resetTables(
  tx: SqlConnection,
  { keepIdentity, keepOwner, keepWork }: Keeps,
): Promise<void> {
  const stays: TableName[] = ['kv', ...(keepWork ? WORK_TABLES : [])];
  const goes = TABLE_NAMES.filter((table) => !stays.includes(table));
  await tx.exec(goes.map((table) => `DROP TABLE IF EXISTS ${table};`).join('\n'));
  await tx.exec(schemaScript());
  // The next sync gives these their new ids, and the work that names them follows.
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
