/*
 * Runs recognition on photos made from a stored cover, so the right key is known beforehand. The
 * tests share the covers that the module keeps in memory after the first successful read.
 */
import files from 'node:fs/promises';
import { join } from 'node:path';

import sharp from 'sharp';

import { recognise } from './recognise';

const coverOf = (key: string) =>
  sharp(join(__dirname, `../../catalogue/covers/${key}.webp`)).resize({ height: 320 });

// This has to come before any test that reads the covers: once they are kept, `readdir` isn't
// called again and its rejection would go unused.
test('covers that could not be read are read again next time', async () => {
  jest.spyOn(files, 'readdir').mockRejectedValueOnce(new Error('too many open files'));
  const photo = await coverOf('ant-seeds').jpeg().toBuffer();
  await expect(recognise({ dev: true }, photo)).rejects.toThrow('too many');
  expect((await recognise({ dev: true }, photo)).entry?.key).toBe('ant-seeds');
});

test('a cover is known wherever it leaves room in the photo', async () => {
  const cover = await coverOf('ant-seeds').toBuffer();
  // Pixels around a cover 320 high: 40 above and below are 0.1 of the photo's 400, which is one of
  // the margins tried, while 25 are 0.07 of 370 and fall between two of them.
  for (const [x, y] of [
    [0, 0],
    [90, 40],
    [25, 25],
  ]) {
    const background = '#ebebeb';
    const photo = sharp(cover).extend({ left: x, right: x, top: y, bottom: y, background });
    expect((await recognise({ dev: true }, await photo.jpeg().toBuffer())).entry?.key).toBe(
      'ant-seeds',
    );
  }
});
