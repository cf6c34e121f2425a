import { toBase64 } from './files.web';
import { type EditedPicture, type PictureEdit, type PictureSize } from './picture';
import { UnreadablePicture } from './unreadable-picture';

export type { EditedPicture, PictureEdit, PictureSize } from './picture';

const load = (uri: string): Promise<HTMLImageElement> =>
  new Promise((resolve, reject) => {
    const picture = new Image();
    // Another site's picture could otherwise be drawn, but not encoded.
    picture.crossOrigin = 'anonymous';
    picture.onload = () => resolve(picture);
    picture.onerror = () => reject(new UnreadablePicture());
    picture.src = uri;
  });

/**
 * The canvas is only as large as the result. Safari allows none as large as a newer phone's photo.
 */
export async function editPicture(
  uri: string,
  plan: (size: PictureSize) => PictureEdit,
): Promise<EditedPicture> {
  const picture = await load(uri);
  const whole = { width: picture.naturalWidth, height: picture.naturalHeight };
  const { crop = { originX: 0, originY: 0, ...whole }, width, height, quality } = plan(whole);
  const canvas = document.createElement('canvas');
  canvas.width = width ?? Math.round((crop.width * (height ?? crop.height)) / crop.height);
  canvas.height = height ?? Math.round((crop.height * (width ?? crop.width)) / crop.width);
  const pen = canvas.getContext('2d')!;
  // A JPEG has no transparent parts. Without this ground, they would become black.
  pen.fillStyle = 'white';
  pen.fillRect(0, 0, canvas.width, canvas.height);
  // Otherwise small print would lose its thin lines.
  pen.imageSmoothingQuality = 'high';
  pen.scale(canvas.width / crop.width, canvas.height / crop.height);
  pen.drawImage(picture, -crop.originX, -crop.originY, whole.width, whole.height);
  const blob = await new Promise<Blob | null>((resolve) => {
    canvas.toBlob(resolve, 'image/jpeg', quality);
  });
  if (!blob) throw new UnreadablePicture();
  const base64 = await toBase64(blob);
  return { uri: URL.createObjectURL(blob), width: canvas.width, height: canvas.height, base64 };
}
