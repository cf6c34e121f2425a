import { straighten, uprightSize } from './straighten';

import { type CoverOcr } from './cover-ocr-types';

export type * from './cover-ocr-types';

/** The longest side in pixels. More isn't needed: covers are scaled down before they are sent. */
const MOST = 1600;

function canvas(width: number, height: number) {
  const made = document.createElement('canvas');
  made.width = width;
  made.height = height;
  return { made, pen: made.getContext('2d')! };
}

/** A browser can straighten a photo, but not read the text on it. */
export const coverOcr: CoverOcr | null = {
  async rectifyQuad(uri, flat) {
    const photo = await createImageBitmap(await (await fetch(uri)).blob());
    const scale = Math.min(1, MOST / Math.max(photo.width, photo.height));
    const [width, height] = [photo.width, photo.height].map((side) => Math.round(side * scale));
    const from = canvas(width!, height!);
    from.pen.drawImage(photo, 0, 0, width!, height!);
    photo.close();
    const pixels = from.pen.getImageData(0, 0, width!, height!);
    const corners = [0, 2, 4, 6].map((at) => ({ x: flat[at]!, y: flat[at + 1]! }));
    const size = uprightSize(corners, pixels);
    const to = canvas(size.width, size.height);
    const upright = new ImageData(straighten(pixels, corners, size), size.width, size.height);
    to.pen.putImageData(upright, 0, 0);
    const blob = await new Promise<Blob | null>((resolve) => {
      to.made.toBlob(resolve, 'image/jpeg', 0.92);
    });
    return blob && URL.createObjectURL(blob);
  },
};
