import { useEffect } from 'react';

import { refreshDemoDates } from '@/api/demo';
import { resumeAnalysisWatch } from '@/jobs/analysis-watch';
import { resumeCoverJobs } from '@/jobs/cover-jobs';
import { resumeCoversInHand } from '@/jobs/covers-in-hand';
import { resumeIdentifyWatch } from '@/jobs/identify-watch';
import { resumeImportWatch } from '@/jobs/import-watch';
import { removeOldPhotos } from '@/jobs/old-photos';
import { startPageRuns } from '@/jobs/page-evidence';
import { resumeReportOutbox } from '@/jobs/report-outbox';
import { resumeSetPhotos } from '@/jobs/set-photos';
import { resumeWaitingScans } from '@/jobs/waiting-scans';
import { startMonthReportWatch } from '@/insights/month/announcement';
import { startContribBadgeWatch } from '@/milestones/contribution-badges/family-badges';
import { startMilestoneWatch } from '@/milestones/settling';
import { onAppActive } from '@/platform/app-state';
import { keepStorage } from '@/platform/lasting-storage';
import { backOnline } from '@/platform/network';
import { resumeFormerIds, startAutoSync, sync, syncFresh } from '@/sync';

import { tellMended, tellUnsaved } from './tell-losses';

type Resume = () => Promise<unknown>;
type Stop = () => void;

/** Run once after the start or sign-in. Most take up work that was left when the app last ended. */
const AT_SIGN_IN: Resume[] = [
  resumeFormerIds,
  resumeWaitingScans,
  resumeIdentifyWatch,
  resumeAnalysisWatch,
  resumeImportWatch,
  resumeCoversInHand,
  resumeSetPhotos,
  keepStorage,
  removeOldPhotos,
  tellMended,
  tellUnsaved,
];

/** Run after the start or sign-in, and again whenever the app comes back to the front. */
const AT_EVERY_RETURN: Resume[] = [resumeCoverJobs, resumeReportOutbox];

/**
 * After a sync, these look for new badges and reports, and take up photos of pages that the service
 * hasn't read yet.
 */
const WATCHES: (() => Stop)[] = [
  startMilestoneWatch,
  startContribBadgeWatch,
  startMonthReportWatch,
  startPageRuns,
];

const resume = (all: Resume[]) => all.forEach((one) => void one().catch(() => undefined));

const onReturn = (act: () => void): Stop => onAppActive((active) => active && act());

/**
 * Syncs each time the connection is back. An earlier sync may still be waiting for an answer that
 * was lost with the connection. Then the new sync begins after that one has ended.
 */
function syncWhenBackOnline(): Stop {
  let active = true;
  const goOn = () =>
    void backOnline().then(() => {
      if (!active) return;
      goOn();
      void syncFresh();
    }, console.warn);
  goOn();
  return () => void (active = false);
}

/** The app's background work. `active`: somebody is signed in and has given consent. */
export function useBackgroundWork(active: boolean): void {
  useEffect(() => {
    if (!active) return;
    resume([...AT_SIGN_IN, ...AT_EVERY_RETURN]);
    const stops = [
      startAutoSync(),
      syncWhenBackOnline(),
      onReturn(() => {
        void sync();
        resume(AT_EVERY_RETURN);
      }),
      ...WATCHES.map((start) => start()),
    ];
    return () => stops.forEach((stop) => stop());
  }, [active]);
}

/** The sample family's dates keep up with the calendar. */
export function useDemoDates(isGuest: boolean): void {
  useEffect(() => {
    if (!isGuest) return;
    const refresh = () => resume([refreshDemoDates]);
    refresh();
    return onReturn(refresh);
  }, [isGuest]);
}
