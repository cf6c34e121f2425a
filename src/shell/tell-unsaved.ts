import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { takeUnsaved } from '@/store/unsaved';

/** Tells the user if something may not have been saved before the app had to start again. */
export async function tellUnsaved(): Promise<void> {
  if (!takeUnsaved()) return;
  const { unsaved, unsavedDetail } = (await userStrings()).noLibrary;
  notify(unsaved, { detail: unsavedDetail, tone: 'error', unread: true });
}
