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

/** Whoever changes the family waits no longer than this for what has to be sent before. */
const SENDING_MS = 20_000;

async function sendAll(): Promise<void> {
  await syncFresh().catch(() => undefined);
  await resumeReportOutbox().catch(() => undefined);
}

/**
 * Asked before the phone takes up another family: whether what has not reached the service may be
 * lost. False leaves everything as it is. The question may stand open for long: whoever is in
 * another family by then meant the former one.
 */
export async function confirmScopeChange(): Promise<boolean> {
  if (isGuestNow()) return true;
  const epoch = currentScopeEpoch();
  await within(SENDING_MS, sendAll(), undefined);
  return (await confirmLoss()) !== 'refused' && epoch === currentScopeEpoch();
}

/** The same without a try to send the changes first, for a phone that is signed out. */
export async function confirmLoss(): Promise<Loss> {
  const family = await kvGet('active_family_id').catch(() => null);
  // What a guest tried out on an earlier day is nobody's loss.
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
  // What the caller opens next must not meet the alert on its way out.
  await new Promise((resolve) => setTimeout(resolve, ALERT_EXIT_MS));
  return answer === 'go' ? 'accepted' : 'refused';
}
