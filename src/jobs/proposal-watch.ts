/*
 * Keeps a stored list of corrections and scans that the service has yet to decide, and asks about
 * them every 15 seconds. watchProposals adds an entry and each tick runs `look` on the entries:
 * null leaves one for a later tick, an outcome ends it. One sync follows the loop if a book has
 * changed.
 */
import {
  fetchMyReports,
  fetchProposalScan,
  type ProposalItem,
  type ProposalScan,
} from '@/api/contributions';
import { isDefinitiveMiss, isFinal } from '@/api/errors';
import { userStrings } from '@/api/languages';
import { scopeGuard } from '@/lib/scope';
import { sync } from '@/sync';

import { jobStore, storedRecords } from './job-store';
import {
  type CheckedProposals,
  describeProposals,
  describeScan,
  type ProposalOutcome,
} from './proposal-outcomes';
import { deliverReceipt } from './receipts';
import { keepBookIds } from './renamed-books';

const EVERY_MS = 15_000;
const LONGEST_MS = 10 * 60_000;

interface ProposalWatch extends CheckedProposals {
  /** The service's job that reads the photos of the copyright page. */
  scanId?: string;
  /**
   * Start of the ten minutes in LONGEST_MS; following the same corrections again sets it anew.
   */
  at: number;
}

const store = jobStore<ProposalWatch>({
  key: 'proposal_watch',
  read: (stored) =>
    storedRecords(stored).flatMap(({ proposalId, proposalIds, ...watch }) => {
      // A record with the single `proposalId` "a" is read as the list ["a"]. An empty list is
      // kept, as a scan may have no proposals yet.
      const ids = Array.isArray(proposalIds) ? proposalIds : proposalId ? [proposalId] : null;
      return ids ? ({ ...watch, proposalIds: ids } as ProposalWatch) : [];
    }),
  isLoss: () => false,
  most: 10,
  task: {
    id: 'proposal-check',
    say: (watches, { reportOutbox }) => ({
      title: reportOutbox.checkingTask,
      detail: watches.map(({ bookTitle }) => bookTitle).join(' · '),
    }),
  },
  work: {
    everyMs: EVERY_MS,
    async tick() {
      const guard = scopeGuard();
      const reports = await guard(fetchMyReports().catch(() => null));
      if (!reports) return;
      let isNews = false;
      for (const watch of await store.list()) {
        const outcome = await guard(look(watch, reports.proposals));
        // The entry is taken out before its receipt is delivered, so that a later tick can't tell
        // it again.
        if (!outcome || !(await guard(store.take(watch)))) continue;
        isNews ||= outcome.changesBook;
        await guard(deliverReceipt(outcome.receipt));
      }
      if (isNews) void sync();
    },
  },
});

export const resumeProposalWatch = store.resume;

/** Follows corrections until they are decided; the same ones are followed once. */
export function watchProposals(watch: Omit<ProposalWatch, 'at'>): Promise<void> {
  // Without the undefined check, any two watches that have no scan would pass as the same. One
  // shared id is enough: a watch of [b, c] replaces one of [a, b].
  const isSame = ({ scanId, proposalIds }: ProposalWatch) =>
    (watch.scanId !== undefined && scanId === watch.scanId) ||
    proposalIds.some((id) => watch.proposalIds.includes(id));
  return store.change((watches) => [
    { ...watch, at: Date.now() },
    ...watches.filter((other) => !isSame(other)),
  ]);
}

async function look(
  watch: ProposalWatch,
  proposals: ProposalItem[],
): Promise<ProposalOutcome | null> {
  const isExpired = Date.now() - watch.at > LONGEST_MS;
  if (watch.scanId) {
    const scan = await readScan(watch.bookId, watch.scanId, isExpired);
    return scan && describeScan(watch, scan, await userStrings());
  }
  const found = proposals.filter(({ id }) => watch.proposalIds.includes(id));
  // An open proposal that has a verdict no longer holds up the receipt. If none is found, nothing
  // is open either and the outcome is told at once.
  const isOpen = found.some(({ status, ai_verdict }) => status === 'open' && !ai_verdict);
  return isOpen && !isExpired ? null : describeProposals(watch, found, await userStrings());
}

/** What the photos have led to; null while that may still come. */
async function readScan(
  bookId: string,
  scanId: string,
  isExpired: boolean,
): Promise<ProposalScan | null> {
  const unread = { status: 'gone' };
  try {
    const scan = await scopeGuard()(fetchProposalScan(bookId, scanId));
    if (scan.status !== 'checking') return scan;
    return isExpired ? unread : null;
  } catch (error) {
    // A definitive miss ends the wait at once, another final error only after the ten minutes. Any
    // other error leaves the entry in place, however old it is.
    return isDefinitiveMiss(error) || (isExpired && isFinal(error)) ? unread : null;
  }
}

keepBookIds(store);
