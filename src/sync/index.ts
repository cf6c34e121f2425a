export { startAutoSync, sync, syncFresh, waitForSyncIdle } from './engine';
export { allIdsOf, bookIdIn, bookIdNow, resumeFormerIds, tellRenamedBooks } from './former-ids';
export { onLocalBookRemapped, onRemoteLogs } from './listeners';
export { homeDecorSlots, scanDraftSlots, shelfBatchSlots } from './slots';
export type { BookRemap, PendingPick } from './slots';
export { pendingCount, subscribeSync, type SyncState } from './state';
