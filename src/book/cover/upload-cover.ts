import { uploadCover, uploadFamilySetCover } from '@/api/book-photos';
import { ApiError, errorText } from '@/api/errors';
import { type CoverUpload } from '@/api/wire/scanning';
import { notify, type NoticeTone } from '@/capsule';
import { COVER_ASPECT, COVER_MAX_WIDTH } from '@/constants/metrics';
import { type BusyTask, showBusyTask } from '@/jobs/busy-task';
import { byBook } from '@/jobs/by-book';
import { onLaterSync } from '@/jobs/on-synced';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { within } from '@/lib/within';
import { editPicture, type PictureEdit } from '@/platform/picture';
import { getBook } from '@/store/books';
import { getFamilySet } from '@/store/family-sets';
import { currentStrings } from '@/strings';
import { bookIdNow, syncFresh } from '@/sync';

import { type CoverCrop } from './crop-quad';
import { rectifyQuadLocal } from './on-device';
import { getSavedCoverEdit, saveCoverEdit } from './saved-edit';

/** How long to wait for the connection to come back. */
const PATIENCE_MS = 60_000;
const MOST_HIGH = Math.round(COVER_MAX_WIDTH / COVER_ASPECT);

interface CoverUploadRequest {
  /** The book's id, or a family set's. */
  bookId: string;
  title: string;
  sourceUri: string;
  /** Of the source, in pixels. */
  sourceWidth: number;
  sourceHeight: number;
  crop: CoverCrop;
  /** Also reports that the cover that everybody sees is wrong. */
  reportWrong?: boolean;
  note?: string;
  familySet?: boolean;
}

type Run = Pick<CoverUploadRequest, 'title'>;

const running = byBook<Run>();

const TASK: BusyTask<Run> = {
  id: 'cover-upload',
  say: (runs, t) => ({
    title: t.coverUpload.task(runs.length),
    detail: runs.map(({ title }) => title).join(' · '),
  }),
};
running.follow(() => void showBusyTask(TASK, () => [...running.all().values()]));

/** Calls the listener at once, and whenever an upload starts or ends. */
export const subscribeCoverUploads = (listener: (bookIds: string[]) => void) =>
  running.follow((runs) => listener([...runs.keys()]));

/**
 * Cuts the cover, sends it and tells the user the outcome. Does nothing while an earlier upload for
 * the same book is still running.
 */
export function uploadCoverInBackground(request: CoverUploadRequest): void {
  const { bookId, title } = request;
  if (running.get(bookId)) return;
  const run = { title };
  running.put(bookId, run);
  void upload(request).finally(() => {
    const id = bookIdNow(bookId);
    // After a change of the family, this entry may be an upload of the next family.
    if (running.get(id) === run) running.drop(id);
  });
}

/** Shrinks a large cover to the size that is sent; the side that isn't given follows by itself. */
function sentSize({ width, height }: Pick<CoverCrop, 'width' | 'height'>) {
  if (width <= COVER_MAX_WIDTH && height <= MOST_HIGH) return {};
  return width / height >= COVER_ASPECT ? { width: COVER_MAX_WIDTH } : { height: MOST_HIGH };
}

async function cutCover({ sourceUri, crop }: CoverUploadRequest) {
  const upright = crop.quad && (await rectifyQuadLocal(sourceUri, crop.sourceQuad));
  const plan: PictureEdit = { ...sentSize(crop), quality: 0.7 };
  if (!upright) plan.crop = crop;
  const { base64 } = await editPicture(upright || sourceUri, () => plan);
  if (!base64) throw new Error(currentStrings().coverUpload.processFail);
  const corners = upright ? null : crop.quad?.map(({ x, y }): [number, number] => [x, y]);
  return { base64, corners: corners ?? null };
}

const shownCover = async ({ bookId, familySet }: CoverUploadRequest): Promise<string | null> =>
  (familySet ? await getFamilySet(bookId) : await getBook(bookIdNow(bookId)))?.cover_url ?? null;

/** Syncs now, or as soon as the service can be reached again. */
async function syncForSure(): Promise<void> {
  if (!(await syncFresh()).error) return;
  await new Promise<void>((resolve) => {
    const leave = onLaterSync(() => {
      leave();
      resolve();
    });
  });
}

async function send(
  request: CoverUploadRequest,
  { base64, corners }: Awaited<ReturnType<typeof cutCover>>,
): Promise<CoverUpload> {
  const { bookId, familySet, reportWrong, note = '' } = request;
  const guard = scopeGuard();
  // The service has to know the book first.
  const { error: offline } = await guard(syncFresh());
  const before = await guard(shownCover(request));
  try {
    return await guard(
      familySet
        ? uploadFamilySetCover(bookId, base64, corners)
        : uploadCover(bookId, base64, corners, reportWrong ? { note } : null),
    );
  } catch (error) {
    const isLost = error instanceof ApiError && error.status === 0 && !offline;
    if (!isLost) throw error;
    // The cover may have arrived, and only the answer was lost. After a sync, the phone knows.
    await guard(within(PATIENCE_MS, syncForSure(), undefined));
    const cover_url = await guard(shownCover(request));
    if (!cover_url || cover_url === before) throw error;
    return { cover_url };
  }
}

async function upload(request: CoverUploadRequest): Promise<void> {
  const { bookId, title, sourceUri, crop, familySet } = request;
  const guard = scopeGuard();
  const t = currentStrings();
  const tell = (text: string, detail: string, tone: NoticeTone) =>
    notify(text, {
      detail,
      tone,
      route: familySet ? `/family-set/${bookId}` : `/book/${bookIdNow(bookId)}`,
    });
  const facts = {
    width: request.sourceWidth,
    height: request.sourceHeight,
    sourceQuad: crop.sourceQuad,
  };
  try {
    if (!familySet) await guard(saveCoverEdit(bookId, sourceUri, { ...facts, coverUrl: null }));
    const answer = await guard(send(request, await guard(cutCover(request))));
    if (!familySet) {
      const id = bookIdNow(bookId);
      const saved = await guard(getSavedCoverEdit(id));
      const coverUrl = answer.cover_url;
      await guard(saveCoverEdit(id, saved?.uri ?? sourceUri, { ...facts, coverUrl }));
    }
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
    const isRefused = error instanceof ApiError && error.status === 422;
    const { rejected, rejectedSet, fail, failDetail } = t.coverUpload;
    const why = isRefused ? (familySet ? rejectedSet : rejected) : fail;
    tell(why, failDetail(title, errorText(error)), 'error');
  }
}
