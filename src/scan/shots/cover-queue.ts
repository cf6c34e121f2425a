import { type CoverMatch, matchCover } from '@/api/scanning';
import { dropCoverTask, keepCompared } from '@/jobs/cover-jobs';
import { addScanDraft } from '@/jobs/scan-drafts';
import { feelLightImpact } from '@/platform/haptics';
import { type PhotoOrigin } from '@/platform/picker';
import { getBook } from '@/store/books';
import { newId } from '@/store/db';

import { cameTooLate } from '../barcode/late-names';
import { type CoverPhoto, takeCovers } from '../camera/take-photo';
import { tellFailure } from '../camera/tell';
import { placeNow } from '../places/file-book';
import { matchDraft } from '../visit/hand-off';
import { addShot, patchShot, placeholderOf, shotById, taskOf } from '../visit/queue';
import { type CoverText, type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';
import { readCover } from './cover-job';

const MOST_PICKED = 9;

/**
 * Takes photos of covers, to shelve books, log readings or name a scanned book. The user can take
 * the next photo while the last one is still being compared.
 */
export async function shootCovers(visit: Visit, from: PhotoOrigin): Promise<void> {
  const fromCamera = from === 'camera';
  try {
    await takeCovers(visit, from, (photo) => enqueue(visit, photo, fromCamera), {
      limit: MOST_PICKED,
    });
  } catch (error) {
    tellFailure(visit, error);
  }
}

function enqueue(visit: Visit, photo: CoverPhoto, fromCamera: boolean): void {
  const { mode, childId, placeholder, shots } = visit.get();
  const taken = {
    ...photo,
    place: placeNow(visit),
    intent: mode === 'checkin' && !visit.identifies ? ('checkin' as const) : null,
    intentChildId: childId,
    shotAt: Date.now(),
  };
  const scan =
    fromCamera && placeholder
      ? shots.find(
          ({ kind, bookId, status }) =>
            kind === 'scan' &&
            bookId === placeholder &&
            (status === 'unresolved' || status === 'failed'),
        )
      : undefined;
  if (scan) {
    patchShot(visit, scan.id, { ...taken, ...AFRESH, coverShot: true });
  } else {
    const shot = { id: newId(), kind: 'cover' as const, ...taken, placeholderId: placeholder };
    const task = taskOf(visit, addShot(visit, shot));
    // If the page has closed while the photo was made smaller, nothing has stored this cover yet.
    if (visit.closing && visit.live()) void keepCompared([task]);
  }
  // The next photo shows another book.
  if (!visit.identifies) visit.put({ placeholder: null });
  feelLightImpact();
  void workOff(visit);
}

/** Puts a shot back to the state in which its cover is looked up from the beginning. */
const AFRESH: Partial<ScanShot> = {
  status: 'queued',
  error: null,
  quotaBlocked: false,
  jobId: null,
  extracted: null,
  candidates: [],
  deepBook: null,
  proposal: null,
};

export function retryShot(visit: Visit, id: string): void {
  patchShot(visit, id, AFRESH);
  void workOff(visit);
}

/** Covers are compared one after another, also once the page has closed. */
async function workOff(visit: Visit): Promise<void> {
  if (visit.isWorkingOff) return;
  visit.isWorkingOff = true;
  try {
    for (;;) {
      const next = visit.get().shots.find(({ status }) => status === 'queued');
      if (!next || !visit.live()) return;
      await matchShot(visit, next);
    }
  } finally {
    visit.isWorkingOff = false;
  }
}

/** The barcode of the book that the photo was taken for. */
async function isbnOf(visit: Visit, placeholder: string | null): Promise<string | null> {
  if (!placeholder) return null;
  const scan = visit.get().shots.find(({ bookId, isbn }) => bookId === placeholder && isbn);
  return scan?.isbn ?? (await getBook(placeholder).catch(() => null))?.isbn ?? null;
}

export const readText = (match: CoverMatch | null): CoverText | null =>
  match?.extracted
    ? { title: match.extracted.title ?? null, author: match.extracted.author ?? null }
    : null;

async function matchShot(visit: Visit, shot: ScanShot): Promise<void> {
  const { id, base64 } = shot;
  patchShot(visit, id, { status: 'matching' });
  const isbn = await isbnOf(visit, placeholderOf(shot));
  const match = await matchCover(base64, { isbn }).catch(() => null);
  const extracted = readText(match);
  const candidates = match?.candidates ?? [];
  if (!shotById(visit, id) || !visit.live() || (await cameTooLate(visit, shot))) return;
  if (candidates.length === 0) {
    await readCover(visit, id, extracted);
    return;
  }
  patchShot(visit, id, { status: 'confirm_match', extracted, candidates });
  if (visit.closing) await park(visit, id);
  else feelLightImpact();
}

/** The page has closed: the find waits in the inbox, not on the shot's card. */
export async function park(visit: Visit, id: string): Promise<void> {
  const shot = shotById(visit, id);
  const draft = shot && matchDraft(visit, shot);
  if (!draft?.title) return;
  await addScanDraft(draft).catch(() => undefined);
  await dropCoverTask(id);
  patchShot(visit, id, { status: 'done', doneLabel: draft.title });
}
