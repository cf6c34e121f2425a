import { useEffect, useRef, useState } from 'react';

import { watchAnalysis } from '@/jobs/analysis-watch';
import { onBatchShelveDone } from '@/jobs/batch-shelving';
import { removeBoxRegroup } from '@/jobs/box-regroups';
import { isWatchingIdentify } from '@/jobs/identify-watch';
import { useHandler } from '@/lib/use-handler';
import { sync } from '@/sync';

import { type BookPage } from '../page/book-page';
import { loadAllSeries } from '../page/remote-facts';

const FLASH_AFTER_MS = 450;

async function followAnalysis({ id, book }: BookPage): Promise<void> {
  if (!(await isWatchingIdentify(id))) await watchAnalysis(id, book.title);
}

/** What the page puts right by itself, without a tap. */
export function useUpkeep(page: BookPage): void {
  const { id, book, held, wished, enriching, unidentified, boxRegroup, scannedSingle } = page;
  const { coverUploading } = page;

  // If the book isn't the family's, perhaps nothing else in the app follows its evaluation, so the
  // page does.
  const isOrphan = !held && !wished && !enriching && !unidentified && book.ai_status === 'pending';
  const follow = useHandler(() => void followAnalysis(page).catch(() => undefined));
  useEffect(() => {
    if (isOrphan) follow();
  }, [isOrphan, id, follow]);

  // The service may have an evaluation, or a name that somebody else has typed, of which this phone
  // hasn't heard. A sync brings it.
  const isMissed =
    !page.insight && (unidentified || page.evaluates) && book.ai_status !== 'pending';
  useEffect(() => {
    if (isMissed) void sync();
  }, [isMissed, id]);

  const isSettled = boxRegroup && (book.kind !== 'single' || (!book.isbn && !scannedSingle));
  useEffect(() => {
    if (isSettled) void removeBoxRegroup(id).catch(() => undefined);
  }, [isSettled, id]);

  // The photo behind a new cover isn't part of the family's data, so saving it doesn't reload the
  // page.
  const wasUploading = useRef(coverUploading);
  const reload = useHandler(page.reload);
  useEffect(() => {
    if (wasUploading.current && !coverUploading) reload();
    wasUploading.current = coverUploading;
  }, [coverUploading, reload]);

  // The series shows which of its books are on the shelf, and some have just been added.
  const refreshSeries = useHandler(() => {
    if (page.series) void loadAllSeries(id).catch(() => undefined);
  });
  useEffect(() => onBatchShelveDone(refreshSeries), [refreshSeries]);

  const [lacksPlace] = useState(
    page.onShelf && !page.location && !page.locationSplit && page.access.perms.inventory,
  );
  const flash = useHandler(page.flashPlace);
  useEffect(() => {
    if (!lacksPlace) return;
    const timer = setTimeout(flash, FLASH_AFTER_MS);
    return () => clearTimeout(timer);
  }, [lacksPlace, flash]);
}
