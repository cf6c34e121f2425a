/*
 * Cuts a cover out of a photo and sends it to the service in the background, telling at the end
 * how that went. `uploadCoverInBackground` enters the job in `running`, which feeds both the busy
 * task and the subscribers, and `upload` then takes the steps in order. For a single book, the
 * photo is saved before anything is sent and its record is completed with the cover's address
 * afterwards; a family set has no such record. The steps share one scope guard, so a job whose
 * scope was left ends without a notice.
 */
import { uploadCover, uploadFamilySetCover } from '@/api/book-photos';
import { ApiError, errorText } from '@/api/errors';
import { userStrings } from '@/api/languages';
import { type CoverCrop } from '@/book/cover/crop-quad';
import { notify, type NoticeTone } from '@/capsule';
import { COVER_ASPECT } from '@/constants/metrics';
import { showBusyTask } from '@/jobs/busy-task';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { editPicture, type PictureEdit } from '@/platform/picture';
import { syncFresh } from '@/sync';

import { rectifyQuadLocal } from './on-device';
import { getSavedCoverEdit, saveCoverEdit } from './saved-edit';

const MOST_WIDE = 800;
/**
 * Follows from the width, as `COVER_ASPECT` is width divided by height: an aspect of 0.8 would
 * give 1000.
 */
const MOST_HIGH = Math.round(MOST_WIDE / COVER_ASPECT);

export interface CoverUploadRequest {
  /** The book's id, or a family set's. */
  bookId: string;
  title: string;
  sourceUri: string;
  /** Of the source, in pixels. */
  sourceWidth: number;
  sourceHeight: number;
  crop: CoverCrop;
  /** Everybody's cover is wrong, too. */
  reportWrong?: boolean;
  note?: string;
  familySet?: boolean;
}

/**
 * Titles by book id, in the order in which the uploads began. The busy task lists the titles, the
 * subscribers get the ids.
 */
const running = new Map<string, string>();
const changed = listenerSet<[string[]]>();

function tellRunning(): void {
  void showBusyTask(
    {
      id: 'cover-upload',
      say: (titles, t) => ({
        title: t.coverUpload.task(titles.length),
        detail: titles.join(' · '),
      }),
    },
    () => [...running.values()],
  );
  changed.call([...running.keys()]);
}

/** Calls the listener at once, and whenever an upload starts or ends. */
export function subscribeCoverUploads(listener: (bookIds: string[]) => void): () => void {
  listener([...running.keys()]);
  return changed.add(listener);
}

/** Cuts the cover, sends it and tells how that went; one upload at a time for each book. */
export function uploadCoverInBackground(request: CoverUploadRequest): void {
  // A second request for the same book is dropped, not queued, even if it brings another photo or
  // crop.
  if (running.has(request.bookId)) return;
  running.set(request.bookId, request.title);
  tellRunning();
  void upload(request).finally(() => {
    // The entry has to go after a failure too, or the book could take no other cover while the app
    // runs.
    running.delete(request.bookId);
    tellRunning();
  });
}

/** The size that a cover is sent in, by the box that was cut. */
export function sentSize({ width, height }: Pick<CoverCrop, 'width' | 'height'>) {
  // A box within both limits gets no size at all, so a small cut is not blown up.
  if (width <= MOST_WIDE && height <= MOST_HIGH) return {};
  // Only the side that goes furthest beyond its limit is named. At an aspect of 0.8, a box of 1600
  // by 1000 has a ratio of 1.6 and is sent 800 wide.
  return width / height >= COVER_ASPECT ? { width: MOST_WIDE } : { height: MOST_HIGH };
}

async function cutCover({ sourceUri, crop }: CoverUploadRequest) {
  // Stays empty without a quad, and null where the device can't straighten the picture; the plain
  // crop box is used then.
  const upright = crop.quad && (await rectifyQuadLocal(sourceUri, crop.sourceQuad));
  const plan: PictureEdit = { ...sentSize(crop), quality: 0.7 };
  // The box is measured on the source. On the straightened picture, which holds nothing but the
  // cover, it would cut the wrong part.
  if (!upright) plan.crop = crop;
  const { base64 } = await editPicture(upright || sourceUri, () => plan);
  // Corners go along only with a picture that was not straightened here, since a straightened one
  // has none left to tell.
  const corners = upright ? null : crop.quad?.map(({ x, y }): [number, number] => [x, y]);
  return { base64, corners: corners ?? null };
}

async function upload(request: CoverUploadRequest): Promise<void> {
  const { bookId, title, sourceUri, crop, familySet } = request;
  // Taken before the first wait, so that it stands for the scope in which the upload was started.
  const guard = scopeGuard();
  const t = await userStrings();
  const route = familySet ? `/family-set/${bookId}` : `/book/${bookId}`;
  const tell = (text: string, detail: string, tone: NoticeTone) =>
    notify(text, { detail, tone, route });
  const facts = {
    width: request.sourceWidth,
    height: request.sourceHeight,
    sourceQuad: crop.sourceQuad,
  };
  try {
    // Saved before sending, so that the photo is kept even if the upload fails. A failed save does
    // not stop the upload, because `saveCoverEdit` swallows its errors.
    if (!familySet) await guard(saveCoverEdit(bookId, sourceUri, { ...facts, coverUrl: null }));
    const { base64, corners } = await guard(cutCover(request));
    if (!base64) throw new Error(t.coverUpload.processFail);
    // The service has to know the book first.
    await guard(syncFresh());
    if (familySet) {
      await guard(uploadFamilySetCover(bookId, base64, corners));
      await guard(syncFresh());
      return tell(t.coverUpload.done, t.coverUpload.doneDetail(title), 'success');
    }
    // Null means that nothing is reported; a report without a note carries an empty one.
    const report = request.reportWrong ? { note: request.note ?? '' } : null;
    const answer = await guard(uploadCover(bookId, base64, corners, report));
    // Asked without an address, so this only tells whether the first save worked. If it did, just
    // the facts are written again, now with the address; if not, the photo gets a second chance.
    const saved = await guard(getSavedCoverEdit(bookId));
    const coverUrl = answer.cover_url;
    await guard(saveCoverEdit(bookId, saved ? null : sourceUri, { ...facts, coverUrl }));
    await guard(syncFresh());
    if (answer.reported) {
      const { uploadedReported, uploadedReportedDetail } = t.coverWrong;
      tell(uploadedReported, uploadedReportedDetail(title), 'success');
    } else if (answer.mismatch) {
      tell(t.coverUpload.done, t.coverUpload.mismatchDetail(title), 'info');
    } else {
      tell(t.coverUpload.done, t.coverUpload.doneDetail(title), 'success');
    }
  } catch (error) {
    if (error instanceof ScopeLeft) return;
    // Status 422 is told as a refusal of the picture, in words of its own for a set. Any other
    // failure, a failed sync included, gets the general text.
    const isRefused = error instanceof ApiError && error.status === 422;
    const { rejected, rejectedSet, fail, failDetail } = t.coverUpload;
    const why = isRefused ? (familySet ? rejectedSet : rejected) : fail;
    tell(why, failDetail(title, errorText(error)), 'error');
  }
}
