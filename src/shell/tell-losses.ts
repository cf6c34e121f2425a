import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { LIBRARY_MENDED } from '@/store/damage';
import { kvDel, kvGet } from '@/store/kv';
import { takeUnsaved } from '@/store/unsaved';
import { waitForFirstSync } from '@/sync/first-sync';

/** If the damaged database was replaced, tells the user so, and what may be missing. */
export async function tellMended(): Promise<void> {
  if (!(await kvGet(LIBRARY_MENDED))) return;
  // Each family has its own inbox. A new database may only know the family after its first sync.
  await waitForFirstSync();
  const { mended, mendedDetail } = (await userStrings()).noLibrary;
  notify(mended, { detail: mendedDetail, unread: true });
  await kvDel(LIBRARY_MENDED);
}

/** Tells the user if something may not have been saved before the app had to start again. */
export async function tellUnsaved(): Promise<void> {
  if (!takeUnsaved()) return;
  const { unsaved, unsavedDetail } = (await userStrings()).noLibrary;
  notify(unsaved, { detail: unsavedDetail, tone: 'error', unread: true });
}
