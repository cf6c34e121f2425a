import { ApiError, errorText, isCutOff, isFinal } from '@/api/errors';
import { isGuestNow } from '@/api/guest';
import { userStrings } from '@/api/languages';
import { endRest, isResting, restAfter } from '@/api/resting';
import { notify } from '@/capsule';
import { currentScopeEpoch } from '@/lib/scope';
import { isAppActive } from '@/platform/app-state';
import { newId } from '@/store/db';

import { jobStore, storedRecords } from './job-store';
import { onSynced } from './on-synced';
import { resumeProposalWatch } from './proposal-watch';
import { deliverReceipt } from './receipts';
import { keepBookIds } from './renamed-books';
import { readPayload, type ReportPayload, saidIn } from './report-payload';
import { sendReport, type UserReport } from './send-report';

export type { ReportPayload } from './report-payload';

const MOST = 10;
const LONGEST_MS = 7 * 24 * 60 * 60 * 1000;

interface OutboxReport extends UserReport {
  at: number;
}

const outbox = jobStore<OutboxReport>({
  key: 'report_outbox',
  read: (stored) =>
    storedRecords(stored)
      .filter(({ payload }) => payload)
      .map((report) => ({ ...report, payload: readPayload(report.payload) }) as OutboxReport),
  isLoss: () => true,
  most: MOST,
  task: {
    id: 'report-outbox',
    quiet: true,
    say: (reports, { reportOutbox: t }) => ({
      title: t.task(reports.length),
      detail: t.taskDetail,
    }),
  },
});

const routeOf = ({ bookId }: OutboxReport) => (bookId ? `/book/${bookId}` : '/reports');

/** Sends a report to the service: at once, or as soon as the service can be reached. */
export async function submitReport(
  bookId: string,
  bookTitle: string,
  payload: ReportPayload,
): Promise<void> {
  // A guest's report can't wait for a sign-in, since that wipes what a guest's phone has stored.
  if (isGuestNow()) {
    notify((await userStrings()).guest.needAccount, { tone: 'error' });
    return;
  }
  const epoch = currentScopeEpoch();
  const report = { id: newId(), bookId, bookTitle, payload, at: Date.now() };
  let crowdedOut: readonly OutboxReport[] = [];
  await outbox.change((reports) => {
    crowdedOut = reports.slice(MOST - 1);
    // Earlier reports about this book have to arrive before this one, or they would undo it.
    for (const earlier of reports) if (bookId && earlier.bookId === bookId) endRest(earlier.id);
    return [report, ...reports];
  });
  for (const oldest of crowdedOut) await tellLost(oldest, saidIn(oldest.payload));
  await outbox.tick(send);
  const waits = (await outbox.list()).some(({ id }) => id === report.id);
  if (epoch !== currentScopeEpoch() || !waits || !outbox.isStored()) return;
  const { reportOutbox: t } = await userStrings();
  notify(isResting(report.id) ? t.task(1) : t.queued, { tone: 'info', route: routeOf(report) });
}

export async function resumeReportOutbox(): Promise<void> {
  await outbox.resume();
  await Promise.all([outbox.tick(send), resumeProposalWatch()]);
}

onSynced(() => {
  if (isAppActive()) void outbox.tick(send);
});

const isWaitingForFamily = (error: unknown) =>
  error instanceof ApiError && error.status === 403 && error.code === 'pending_member';

/** Whether no other report would get through either. One that a proxy finds too large stops only itself. */
const stopsAll = (error: unknown) => isCutOff(error) || isWaitingForFamily(error);

async function tellLost(report: OutboxReport, why: string | null): Promise<void> {
  const { reportOutbox: t } = await userStrings();
  await deliverReceipt({
    title: report.bookId ? t.failed(report.bookTitle) : t.feedbackFailed,
    detail: why,
    tone: 'error',
    route: routeOf(report),
  });
}

/** Removes a report by its id: the entry is replaced when its book gets another id meanwhile. */
const drop = ({ id }: OutboxReport) =>
  outbox.change((reports) => reports.filter((other) => other.id !== id));

/**
 * The oldest report goes first, and one about a book waits for the earlier ones about it: each
 * takes effect when it arrives, so the user's last word has to arrive last. Reports that rest,
 * since a proxy has refused them, are passed over.
 */
function nextOf(reports: readonly OutboxReport[], tried: Set<string>): OutboxReport | undefined {
  const waiting = reports.filter(({ id }) => !isResting(id)).reverse();
  const isFirst = ({ bookId }: OutboxReport, at: number) =>
    !bookId || waiting.findIndex((other) => other.bookId === bookId) === at;
  return waiting.find((report, at) => !tried.has(report.id) && isFirst(report, at));
}

/**
 * Sends the reports one by one. Each that has arrived leaves the list before the next is tried, so
 * that none is sent twice.
 */
async function send(live: () => boolean): Promise<void> {
  const tried = new Set<string>();
  for (;;) {
    const report = nextOf(await outbox.list(), tried);
    if (!report) return;
    tried.add(report.id);
    const sent = await sendReport(report).then(
      (tell) => ({ tell }),
      (error: unknown) => ({ error }),
    );
    if (!live()) return;
    if ('tell' in sent) {
      await drop(report);
      if (live()) sent.tell?.();
    } else if (!isFinal(sent.error) && Date.now() - report.at < LONGEST_MS) {
      if (stopsAll(sent.error)) return;
      restAfter(report.id, sent.error);
    } else {
      await drop(report);
      if (live()) await tellLost(report, errorText(sent.error));
    }
  }
}

keepBookIds(outbox);
