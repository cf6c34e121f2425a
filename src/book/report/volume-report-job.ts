/*
 * Sends a report about a set's volumes and follows it in the background. A report merged at once
 * is announced straight away; otherwise watch takes over, asks the service through verdict and
 * notifies the user of the outcome. Meanwhile the ids in watched feed a busy task. Leaving the
 * scope ends the watching without a message.
 */
import {
  fetchVolumeReport,
  reportVolumes,
  type VolumeReport,
  type VolumeReportKind,
} from '@/api/catalogue-sets';
import { isDefinitiveMiss } from '@/api/errors';
import { notify } from '@/capsule';
import { showBusyTask } from '@/jobs/busy-task';
import { scopeGuard, ScopeLeft } from '@/lib/scope';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

const EVERY_MS = 5000;
/**
 * With 5 seconds before each look, 36 looks make about 3 minutes, plus the time the requests take.
 */
const MOST_LOOKS = 36;

interface VolumeReportRequest {
  bookId: string;
  title: string;
  kind: VolumeReportKind;
  note: string;
  /** As base64 JPEG. */
  photos: string[];
}

/**
 * Shared by all reports being watched, so one busy task stands for them together.
 */
const watched = new Set<string>();
const showWatched = () =>
  showBusyTask(
    { id: 'volume-report', say: (_, t) => ({ title: t.volumeReport.task, detail: '' }) },
    () => [...watched],
  );

/** Reports a wrong list of volumes, and later tells the user what has come of it. */
export async function submitVolumeReport(
  request: VolumeReportRequest,
): Promise<'merged' | 'judging'> {
  const { bookId, title, kind, note, photos } = request;
  const { id, status } = await scopeGuard()(reportVolumes(bookId, kind, note, photos));
  if (status !== 'merged') {
    // Not awaited, so the caller gets its answer while the judging goes on.
    void watch(id, bookId, title);
    return 'judging';
  }
  const { volumeReport: t } = currentStrings();
  const detail = t.toAdminDetail(title);
  notify(t.merged, { detail, tone: 'success', route: `/book/${bookId}` });
  return 'merged';
}

/**
 * Waits until the service has judged the report, but not for ever. Returns the report as the
 * service last gave it, or "gone" when it no longer exists.
 */
async function verdict(id: string, guard: ReturnType<typeof scopeGuard>) {
  let last: VolumeReport | null = null;
  for (let look = 0; look < MOST_LOOKS && (!last || last.status === 'judging'); look++) {
    await guard(new Promise((resolve) => setTimeout(resolve, EVERY_MS)));
    try {
      last = await guard(fetchVolumeReport(id));
    } catch (error) {
      // Must be rethrown, or the loop would go on after the scope was left. Other errors, except a
      // definitive miss, cost just one look.
      if (error instanceof ScopeLeft) throw error;
      if (isDefinitiveMiss(error)) return 'gone';
    }
  }
  return last;
}

async function watch(id: string, bookId: string, title: string): Promise<void> {
  const guard = scopeGuard();
  const { volumeReport: t, volumeSheet } = currentStrings();
  watched.add(id);
  void showWatched();
  try {
    const last = await verdict(id, guard);
    if (last === 'gone') return;
    const route = `/book/${bookId}`;
    if (last?.status === 'applied') {
      // Synced before notifying, so that the message doesn't come ahead of the fresh data.
      await guard(syncFresh());
      const detail = volumeSheet.doneDetail(title, last.applied?.queued ?? 0);
      notify(t.applied(last.applied?.added ?? 0), { detail, tone: 'success', route, unread: true });
      return;
    }
    // Null means that no look succeeded, which counts as still open.
    const isOpen = !last || last.status === 'judging';
    notify(isOpen ? t.slow : t.toAdmin, { detail: t.toAdminDetail(title), route, unread: true });
  } catch (error) {
    if (!(error instanceof ScopeLeft)) console.warn('[volume report]', error);
  } finally {
    // Runs on every way out, 'gone' and errors included; otherwise the busy task would go on
    // listing this report.
    watched.delete(id);
    void showWatched();
  }
}
