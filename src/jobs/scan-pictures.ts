import { inBackground } from '@/lib/in-background';
import { cache } from '@/platform/files';
import { editPicture, type PictureEdit, type PictureSize } from '@/platform/picture';
import { type Shutter } from '@/ui/camera';

const FRAME_WIDTH = 480;
const COVER_WIDTH = 1280;
/** How much around the drawn frame stays in the picture, as a share of the frame's size. */
const MARGIN = 0.1;
/** A frame that holds a smaller share of the photo's width or height can't be a cover. */
const SMALLEST = 0.15;

export interface CapturedFrame {
  /** Small enough to be kept for every book that waits for its name. */
  base64: string;
  /** The whole photo. */
  uri: string;
}

/** Takes a picture of what the camera sees, to be shown with a book that has no name yet. */
export async function captureScanFrame(
  camera: Shutter | null | undefined,
): Promise<CapturedFrame | null> {
  try {
    const photo = await camera?.takePictureAsync({ quality: 0.5, shutterSound: false });
    if (!photo?.uri) return null;
    const { base64 } = await editPicture(photo.uri, () => ({ width: FRAME_WIDTH, quality: 0.4 }));
    return base64 ? { base64, uri: photo.uri } : null;
  } catch {
    return null;
  }
}

/**
 * Deletes the whole photo, which nobody will look at. It goes at once, since somebody who scans a
 * whole shelf leaves hundreds. In a browser the photo is no file, and nothing is deleted.
 */
export const dropWholePhoto = (taken: Promise<CapturedFrame | null>): void =>
  inBackground(
    'scan',
    taken.then((frame) => frame && cache.remove(`Camera/${frame.uri.split('/').pop()}`)),
  );

/** The cover frame as it was drawn over the camera's view. */
export interface CoverFrameRect {
  left: number;
  top: number;
  width: number;
  height: number;
  viewW: number;
  viewH: number;
}

/** Where the frame lies in the photo, of which the view showed only the middle. */
export function frameToPhotoRect(
  frame: CoverFrameRect,
  photoWidth: number,
  photoHeight: number,
): PictureEdit['crop'] | null {
  const { left, top, width, height, viewW, viewH } = frame;
  if (!(Math.min(viewW, viewH, photoWidth, photoHeight, width, height) > 0)) return null;
  if (viewW > viewH !== photoWidth > photoHeight) return null;

  const scale = Math.max(viewW / photoWidth, viewH / photoHeight);
  const span = (start: number, size: number, view: number, photo: number) => {
    const hidden = (photo * scale - view) / 2;
    const margin = MARGIN * size;
    const from = Math.max(0, Math.floor((start - margin + hidden) / scale));
    const to = Math.min(photo, Math.ceil((start + size + margin + hidden) / scale));
    return { from, size: to - from };
  };
  const across = span(left, width, viewW, photoWidth);
  const down = span(top, height, viewH, photoHeight);
  if (across.size < SMALLEST * photoWidth || down.size < SMALLEST * photoHeight) return null;
  return { originX: across.from, originY: down.from, width: across.size, height: down.size };
}

/** A cover photo as it is sent: cut to the frame, and no larger than it has to be. */
export async function shrinkCoverShot(
  uri: string,
  frame?: CoverFrameRect | null,
): Promise<string | null> {
  const plan = (photo: PictureSize): PictureEdit => {
    const crop = frame && frameToPhotoRect(frame, photo.width, photo.height);
    const fits = (crop ?? photo).width <= COVER_WIDTH;
    return { crop: crop ?? undefined, width: fits ? undefined : COVER_WIDTH, quality: 0.75 };
  };
  return (await editPicture(uri, plan)).base64;
}
