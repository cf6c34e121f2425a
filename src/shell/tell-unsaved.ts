import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { takeUnsaved } from '@/store/unsaved';

/** Whoever saved something just before the app had to start anew may look for it. */
export async function tellUnsaved(): Promise<void> {
  if (!takeUnsaved()) return;
  const { unsaved, unsavedDetail } = (await userStrings()).noLibrary;
  notify(unsaved, { detail: unsavedDetail, tone: 'error', unread: true });
}
