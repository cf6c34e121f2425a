import { type SyncedTable, type TableName } from './schema';

/** Which rows of the tables that the sync doesn't carry are on this phone alone. */
export const OWN_ROWS: Record<Exclude<TableName, SyncedTable>, string> = {
  page_evidence_drafts: 'true',
  location_photos: 'uploaded = 0',
  books: 'pending = 1',
  scan_shots: 'true',
  set_members: 'false',
  /** All but what says how far the service's data is here. */
  kv: `key NOT IN ('sync_cursor', 'tomb_cursor', 'last_synced_at')`,
};
