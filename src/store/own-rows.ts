import { type SyncedTable, type TableName } from './schema';

/** For each table that isn't synced, the SQL condition for rows that only this phone has. */
export const OWN_ROWS: Record<Exclude<TableName, SyncedTable>, string> = {
  page_evidence_drafts: 'true',
  location_photos: 'uploaded = 0',
  books: 'pending = 1',
  scan_shots: 'true',
  set_members: 'false',
  /** All entries but those that say how much of the service's data has been downloaded. */
  kv: `key NOT IN ('sync_cursor', 'tomb_cursor', 'last_synced_at')`,
};
