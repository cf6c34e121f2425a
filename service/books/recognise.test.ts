import { join } from 'node:path';

import sharp from 'sharp';

import { recognise } from './recognise';

test('a cover is known wherever it leaves room in the photo', async () => {
  const cover = await sharp(join(__dirname, '../catalogue/covers/ant-seeds.webp'))
    .resize({ height: 320 })
    .toBuffer();
  for (const [x, y] of [
    [0, 0],
    [90, 40],
    [25, 25],
  ]) {
    const background = '#ebebeb';
    const photo = sharp(cover).extend({ left: x, right: x, top: y, bottom: y, background });
    expect((await recognise(await photo.jpeg().toBuffer())).entry?.key).toBe('ant-seeds');
  }
});
