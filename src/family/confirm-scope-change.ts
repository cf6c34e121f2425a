import { DEMO_FAMILY_ID, isGuestNow } from '@/api/guest';
import { type Loss } from '@/api/scope';
import { resumeReportOutbox } from '@/jobs/report-outbox';
import { countUnsent } from '@/jobs/unsent';
import { currentScopeEpoch } from '@/lib/scope';
import { within } from '@/lib/within';
import { kvGet } from '@/store/kv';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';
import { ALERT_EXIT_MS } from '@/ui/overlay';
import { answerTo } from '@/ui/questions';

/** How long the phone may take to send what is waiting before it moves to another family. */
const SENDING_MS = 20_000;

async function sendAll(): Promise<void> {
  await syncFresh().catch(() => undefined);
  await resumeReportOutbox().catch(() => undefined);
}

/**
 * Prepares the phone for another family: it sends what is waiting, and if something can't be sent,
 * the user decides whether it may be lost. False means that the phone stays where it is. This is
 * also the answer if the phone has come into another family while the question was open, since the
 * user meant the former one.
 */
export async function confirmScopeChange(): Promise<boolean> {
  if (isGuestNow()) return true;
  const epoch = currentScopeEpoch();
  await within(SENDING_MS, sendAll(), undefined);
  return (await confirmLoss()) !== 'refused' && epoch === currentScopeEpoch();
}

/**
 * Only asks whether unsent changes may be lost. A phone that is signed out can't send them first.
 */
export async function confirmLoss(): Promise<Loss> {
  const family = await kvGet('active_family_id').catch(() => null);
  // What a guest has tried out with the sample family is no loss.
  if (family === DEMO_FAMILY_ID) return 'none';
  const unsent = await countUnsent();
  if (unsent === 0) return 'none';

  const t = currentStrings().familyPage;
  const answer = await answerTo({
    title: t.unsyncedTitle(unsent),
    text: t.unsyncedBody,
    buttons: [
      { label: t.unsyncedWait, answer: 'wait', kind: 'cancel' },
      { label: t.unsyncedGo, answer: 'go', kind: 'destructive' },
    ],
  });
  // The alert takes a moment to disappear, and what the caller opens next has to wait for that.
  await new Promise((resolve) => setTimeout(resolve, ALERT_EXIT_MS));
  return answer === 'go' ? 'accepted' : 'refused';
}
