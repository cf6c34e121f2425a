import { clearFamilyCover } from '@/api/book-photos';
import { coverUri } from '@/api/covers';
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { editPicture } from '@/platform/picture';
import { shownTitle } from '@/strings/shown-title';
import { bookIdNow, syncFresh } from '@/sync';
import { IconCamera, IconPhoto } from '@/ui/icons';
import { isSure } from '@/ui/questions';

import { type BookPage } from '../page/book-page';
import { bookReceipt } from '../page/receipt';
import { type CoverWhyRequest, type CropRequest, type CropSource } from './cover-requests';
import { type CoverCrop } from './crop-quad';
import { prepareCoverSource } from './prepare-source';
import { clearSavedCoverEdit } from './saved-edit';
import { uploadCoverInBackground } from './upload-cover';

const PREVIEW_WIDTH = 240;

/** Opens the cropper while the photo is being taken or prepared; without a photo it closes again. */
async function openCropper(
  { sheets }: BookPage,
  request: Omit<CropRequest, 'source'>,
  find: () => Promise<CropSource | null>,
): Promise<void> {
  const opening = sheets.open('crop', { ...request, source: null });
  let source: CropSource | null = null;
  try {
    source = await find();
  } finally {
    sheets.change(opening, source && { ...request, source });
  }
}

/** Takes or picks a photo of the family's copy. */
export const uploadCoverFrom = (
  page: BookPage,
  from: PhotoOrigin,
  report: CropRequest['report'] = null,
): Promise<void> =>
  openCropper(page, { from, report, isReEdit: false }, async () => {
    const { needCameraPerm, needLibraryPerm } = page.t;
    const picked = await pickPhotos(from, { quality: 1 });
    if (picked.kind === 'denied') {
      notify(from === 'camera' ? needCameraPerm : needLibraryPerm, { tone: 'error' });
    }
    return picked.kind === 'ok' ? prepareCoverSource(picked.photos[0]!.uri) : null;
  });

/**
 * Lets the user cut the family's own cover again: from the whole photo if this phone has it,
 * otherwise from the cover itself.
 */
export async function editOwnCover(page: BookPage): Promise<void> {
  const { book, savedCoverEdit: saved } = page;
  const uri = coverUri(book.cover_url, 'full');
  if (!saved && !uri) return;
  // Without a `coverUrl`, the cover never reached the service, and may be sent again unchanged.
  const isReEdit = saved?.coverUrl !== null;
  await openCropper(page, { from: 'camera', report: null, isReEdit }, async () =>
    saved ? { ...saved, initialQuad: saved.sourceQuad } : prepareCoverSource(uri!),
  );
}

export function chooseCoverSource(page: BookPage): void {
  const { hasOwnCover, run, t } = page;
  page.ask({
    title: hasOwnCover ? t.coverAlertTitleChange : t.coverAlertTitle,
    intro: hasOwnCover ? t.coverAlertBodyFamily : t.coverAlertBody,
    options: [
      {
        label: t.coverCamera,
        icon: <IconCamera />,
        onPress: () => run(uploadCoverFrom, 'camera'),
      },
      {
        label: t.coverLibrary,
        icon: <IconPhoto />,
        onPress: () => run(uploadCoverFrom, 'library'),
      },
    ],
  });
}

function sendCover(
  { id, book }: BookPage,
  { uri, width, height }: CropSource,
  crop: CoverCrop,
  report: CropRequest['report'],
): void {
  uploadCoverInBackground({
    bookId: id,
    title: shownTitle(book),
    sourceUri: uri,
    sourceWidth: width,
    sourceHeight: height,
    crop,
    reportWrong: !!report,
    note: report?.note,
  });
}

/**
 * Sends the family's new cover. If the family has seen the catalogue's cover so far, the user is
 * first asked whether the catalogue's is wrong for everybody.
 */
export async function confirmCoverCrop(
  page: BookPage,
  { source, from, isReEdit, report }: CropRequest,
  crop: CoverCrop,
): Promise<void> {
  const { sheets, canReportCover } = page;
  if (!source) return;
  if (report || isReEdit || !canReportCover) {
    sheets.close();
    sendCover(page, source, crop, report);
    return;
  }
  const request: CoverWhyRequest = { source, crop, from, preview: null };
  const opening = sheets.open('coverWhy', request);
  const { originX, originY, width, height } = crop;
  const preview = await editPicture(source.uri, () => ({
    crop: { originX, originY, width, height },
    width: PREVIEW_WIDTH,
    quality: 0.8,
  })).catch(() => null);
  if (preview) sheets.change(opening, { ...request, preview: preview.uri });
}

export function answerWhy(
  page: BookPage,
  { source, crop }: CoverWhyRequest,
  isWrong: boolean,
): void {
  page.sheets.close();
  sendCover(page, source, crop, isWrong ? { note: '' } : null);
}

/** Removes the family's own cover, so that the one that everybody sees comes back. */
export async function restoreDefaultCover(page: BookPage): Promise<void> {
  const { id, t } = page;
  const guard = scopeGuard();
  const question = {
    title: t.restoreCoverTitle,
    text: t.restoreCoverBody,
    label: t.restoreCoverConfirm,
  };
  if (!(await guard(isSure(question)))) return;
  // Sends the phone's waiting changes first: the service refuses unless it knows that the book is on
  // the shelf, or away.
  await guard(syncFresh());
  const idNow = bookIdNow(id);
  await guard(clearFamilyCover(idNow));
  await guard(clearSavedCoverEdit(idNow));
  await guard(syncFresh());
  bookReceipt(page, t.restoreCoverDone);
}
