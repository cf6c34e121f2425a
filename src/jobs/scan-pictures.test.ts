/*
 * Checks where a drawn cover frame falls in the photo, and how large the pictures are that get
 * kept or sent. Image files of a chosen size go in, and the base64 that comes out is decoded to
 * measure it.
 */
import { join } from 'node:path';

import sharp from 'sharp';

import { databaseFolder } from '../../tests/support/sqlite';
import { captureScanFrame, frameToPhotoRect, shrinkCoverShot } from './scan-pictures';

async function photo(width: number, height: number): Promise<string> {
  const path = join(databaseFolder(), `${width}x${height}.png`);
  await sharp({ create: { width, height, channels: 3, background: '#e0a458' } }).toFile(path);
  return `file://${path}`;
}

async function sizeOf(base64: string | null | undefined): Promise<number[]> {
  const { width, height } = await sharp(Buffer.from(base64!, 'base64')).metadata();
  return [width!, height!];
}

const view = { viewW: 400, viewH: 800 };
const frame = { left: 50, top: 200, width: 300, height: 400, ...view };

// The scale is 0.4 in the rows that give a cut. In the first, the margin is 30 across, so the cut
// runs from (50 - 30) / 0.4 = 50 to (350 + 30) / 0.4 = 950. A photo 1500 wide has 100 view units
// hidden on each side, so the cut starts at 300. The sliver comes to 120, under the required 150.
test.each([
  ['the margin round the frame belongs to it', frame, [1000, 2000], [50, 400, 900, 1200]],
  ['what the view hides at the sides counts', frame, [1500, 2000], [300, 400, 900, 1200]],
  [
    'a frame at the edge ends with the photo',
    { ...frame, left: 0 },
    [1000, 2000],
    [0, 400, 825, 1200],
  ],
  ['a photo held the other way is left whole', frame, [2000, 1000], null],
  ['a sliver is no cover', { ...frame, width: 40 }, [1000, 2000], null],
  ['a view that was never measured says nothing', { ...frame, viewW: 0 }, [1000, 2000], null],
])('%s', (_, drawn, [width, height], expected) => {
  const rect = frameToPhotoRect(drawn, width!, height!);
  expect(rect && [rect.originX, rect.originY, rect.width, rect.height]).toEqual(expected);
});

test('covers are sent cut to their frame and no wider than needed', async () => {
  expect(await sizeOf(await shrinkCoverShot(await photo(1000, 2000)))).toEqual([1000, 2000]);
  expect(await sizeOf(await shrinkCoverShot(await photo(2000, 4000)))).toEqual([1280, 2560]);
  // The width limit is applied to the cut, here 900, and not to the whole photo.
  const cut = await shrinkCoverShot(await photo(1000, 2000), frame);
  expect(await sizeOf(cut)).toEqual([900, 1200]);
  await expect(shrinkCoverShot('file:///gone.png')).rejects.toThrow();
});

test('what the camera sees is kept small, and a camera that fails is no failure', async () => {
  const camera = { takePictureAsync: async () => ({ uri: await photo(1000, 2000) }) };
  const captured = await captureScanFrame(camera as never);
  expect(await sizeOf(captured?.base64)).toEqual([480, 960]);
  expect(await captureScanFrame(null)).toBeNull();
  // A rejected shot becomes null, whereas `shrinkCoverShot` lets its failure through.
  const broken = { takePictureAsync: () => Promise.reject(new Error('covered')) };
  expect(await captureScanFrame(broken as never)).toBeNull();
});
