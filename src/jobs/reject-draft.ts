/*
 * Carries out the user's "no" to a scan draft: first whatever the draft's source calls for, then a
 * record of the outcome on the draft itself.
 */
import { rejectLookupProposal } from '@/api/scanning';

import { queueLookupAndWatch } from './identify-watch';
import {
  type DraftRejection,
  type NameDraft,
  type ScanDraft,
  setScanDraftRejected,
} from './scan-drafts';

/** The user says no. The draft stays for a while, with what has come of it. */
export async function rejectScanDraft(draft: ScanDraft): Promise<DraftRejection> {
  const outcome = draft.kind === 'name' ? await rejectName(draft) : 'dropped';
  await setScanDraftRejected(draft.id, { outcome, at: Date.now() });
  return outcome;
}

async function rejectName(draft: NameDraft): Promise<DraftRejection> {
  const { source, bookId, isbn, intent, childId = null, scanAt = draft.at } = draft;
  if (source === 'pages') return 'dropped';
  if (source === 'ai-lookup') {
    // A failed call is ignored, and the draft is marked as rejected all the same.
    await rejectLookupProposal(bookId).catch(() => undefined);
    return 'ai-rejected';
  }
  try {
    const { queued, reason } = await queueLookupAndWatch(bookId, {
      isbn,
      ...(intent && { intent, childId, scanAt }),
    });
    // A lookup that is already running serves as well as a new one.
    if (queued || reason === 'running') return 'requeued';
    return reason === 'quota' ? 'quota' : 'dropped';
  } catch {
    return 'dropped';
  }
}
