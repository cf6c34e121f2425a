import { type SqlConnection } from '@/platform/sqlite';

import { schemaScript, TABLE_NAMES } from './schema';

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

const DROP_TABLES = TABLE_NAMES.filter((table) => table !== 'kv')
  .map((table) => `DROP TABLE IF EXISTS ${table};`)
  .join('\n');

/**
 * Empties the library and forgets the sync cursors with it, so call it in one transaction: a cursor
 * that outlived its rows would never bring them back.
 */
export async function resetTables(tx: SqlConnection, keepIdentity: boolean): Promise<void> {
  await tx.exec(DROP_TABLES);
  await tx.exec(schemaScript());
  await tx.run(
    `DELETE FROM kv WHERE key NOT IN (SELECT value FROM json_each(?))
       AND NOT EXISTS (SELECT 1 FROM json_each(?) kept WHERE kv.key LIKE kept.value || '%')`,
    [
      JSON.stringify([...RESET_KEEP_KEYS, ...(keepIdentity ? RESET_IDENTITY_KEYS : [])]),
      JSON.stringify(RESET_KEEP_PREFIXES),
    ],
  );
}
