import { Dimensions } from 'react-native';

import { isFinal } from '@/api/errors';
import { notify } from '@/capsule';
import { addCoverTask, keepCompared } from '@/jobs/cover-jobs';
import { checkinOf, matchedDraft } from '@/jobs/cover-outcomes';
import { keepInHand } from '@/jobs/covers-in-hand';
import { queueLookupAndWatch } from '@/jobs/identify-watch';
import { addScanDrafts, type NewScanDraft } from '@/jobs/scan-drafts';
import { quietly } from '@/lib/in-background';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { shotsInSight } from '../camera/sizes';
import { intentOf, placeholderOf, taskOf } from './queue';
import { type ScanShot } from './shot';
import { type Visit } from './visit';

export const matchDraft = (visit: Visit, shot: ScanShot): NewScanDraft | null =>
  matchedDraft(taskOf(visit, shot, shot.candidates[0]?.book_id), shot);

/** Turns a find that waits for a yes on its card into an inbox draft; null for other shots. */
function draftOf(visit: Visit, shot: ScanShot): NewScanDraft | null {
  const { deepBook, proposal, identified, notThis, jobId } = shot;
  if (shot.status === 'confirm_match') return matchDraft(visit, shot);
  if (shot.status === 'confirm_lookup' && identified?.title) {
    return {
      kind: 'lookup',
      bookId: jobId ?? shot.id,
      title: identified.title,
      author: identified.author ?? null,
      publisher: identified.publisher ?? null,
      coverUrl: null,
      photoUri: shot.uri,
      isbn: notThis?.isbn ?? identified.isbn ?? null,
      extracted: shot.extracted?.title ?? null,
      scanIsbn: notThis ? null : shot.isbn,
      sharedBookId: shot.lookupBookId,
      ...(notThis && { notThis }),
      ...checkinOf(taskOf(visit, shot)),
    };
  }
  if (shot.status !== 'confirm_deep' || !deepBook) return null;
  const found = {
    bookId: deepBook.id,
    title: deepBook.title,
    author: deepBook.author,
    publisher: deepBook.publisher,
    coverUrl: deepBook.cover_url,
    photoUri: shot.uri,
    jobId: jobId ?? undefined,
    ...intentOf(visit, shot, deepBook.id, shot.bookId),
  };
  const placeholderId = placeholderOf(shot) ?? undefined;
  // With a proposal, `deepBook` already carries the proposed title, author and publisher.
  if (!proposal) return { kind: 'shelf', ...found, isbn: deepBook.isbn, placeholderId };
  const pubInfo = proposal.pubInfo ?? undefined;
  const isbn = shot.isbn ?? deepBook.isbn;
  return { kind: 'name', ...found, isbn, pubInfo, isToShelve: !placeholderId };
}

const isUnderWay = ({ status }: ScanShot) =>
  ['queued', 'matching', 'deep', 'handed'].includes(status);

/** Photographed in a dead spot: it is sent once there is a connection. */
const isUnsent = ({ status, isCutOff, jobId }: ScanShot) =>
  status === 'failed' && isCutOff === true && !jobId;

/**
 * Stores finds as drafts for the inbox. Covers that still have to be compared or sent become tasks
 * for the background.
 */
async function keep(visit: Visit, shots: ScanShot[]): Promise<void> {
  const tasksOf = (some: ScanShot[]) => some.map((shot) => taskOf(visit, shot));
  const compared = shots.filter((shot) => isUnderWay(shot) && !shot.jobId);
  await Promise.all([
    addScanDrafts(shots.flatMap((shot) => draftOf(visit, shot) ?? [])),
    keepCompared(tasksOf(compared)),
    addCoverTask(...tasksOf(shots.filter(isUnsent))),
  ]);
}

/**
 * Whether the search for the shot's book goes on without the page. The service is asked to look
 * once more for a barcode without a name, unless it has just done so.
 */
async function goesOn(visit: Visit, shot: ScanShot): Promise<boolean> {
  if (shot.status !== 'unresolved' || !shot.bookId) return isUnderWay(shot) || isUnsent(shot);
  if (shot.wasSought) return false;
  const options = { isbn: shot.isbn, ...intentOf(visit, shot, shot.bookId) };
  return queueLookupAndWatch(shot.bookId, options).then(
    ({ queued, reason }) => queued === true || reason === 'running',
    // Without an answer the service is asked again with a later sync.
    (error) => !isFinal(error),
  );
}

export async function handOff(visit: Visit, shot: ScanShot): Promise<void> {
  await Promise.all([keep(visit, [shot]), goesOn(visit, shot)]);
}

/**
 * Leaves what is unfinished to the inbox and the background when the page closes. Null when there
 * is nothing to leave; otherwise the promise ends once this phone has stored it.
 */
export function handOffPending(visit: Visit): Promise<void> | null {
  const { shots } = visit.get();
  if (!visit.live() || shots.every(({ status }) => status === 'done')) return null;
  const sent = Promise.all(shots.map((shot) => goesOn(visit, shot)));
  const kept = quietly(
    'scan',
    keep(visit, shots).then(() => keepInHand([], shots)),
  );
  void kept.then(async () => {
    const count = (await sent).filter(Boolean).length;
    if (!visit.live()) return;
    const { capsule: t } = currentStrings();
    if (count > 0) notify(t.scanHandoff(count), { detail: t.scanHandoffDetail, tone: 'info' });
    const seen = shotsInSight(Dimensions.get('window'), visit.get().doneCount);
    tellFailed(shots.slice(0, -seen));
    void sync();
  });
  return kept;
}

/**
 * Tells of covers that could not be read, but not of those whose cards are in sight: a user who has
 * seen a failure has often photographed the cover again. Failed lookups are left out, too: the page
 * has mostly told of them at once.
 */
function tellFailed(unseen: ScanShot[]): void {
  const failed = unseen.filter(
    (shot) => shot.status === 'failed' && !shot.lookup && !isUnsent(shot),
  );
  if (failed.length === 0) return;
  const { capsule: t } = currentStrings();
  notify(failed.length > 1 ? t.coverJobFailedMany(failed.length) : t.coverJobFailed, {
    detail: failed[0]!.error || t.coverJobFailedDetail,
    tone: 'error',
    route: '/scan',
  });
}
