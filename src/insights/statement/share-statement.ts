import { type View } from 'react-native';

import { captureFile, captureJpeg, type DrawnView } from '@/platform/capture';
import { cache } from '@/platform/files';
import { shareFile } from '@/platform/share';

import { jpegsToPdfBase64 } from './pdf';

const QUALITY = 0.92;

/** Makes a text valid as a file name, since part of it comes from the service. */
const fileName = (name: string) => name.replace(/[/\\:*?"<>|\p{Cc}]/gu, '-');

/** Shares all pages as one document. If one isn't drawn, this fails instead of leaving it out. */
export async function sharePages(
  pages: (View | null)[],
  count: number,
  name: string,
): Promise<boolean> {
  const jpegs: string[] = [];
  for (let at = 0; at < count; at++) {
    const page = pages[at];
    if (!page) throw new Error(`page ${at + 1} is not drawn`);
    // One after the other: each takes some ten megabytes while it is drawn.
    jpegs.push(await captureJpeg({ current: page }, QUALITY));
  }
  const file = `${fileName(name)}.pdf`;
  await cache.remove(file);
  await cache.write(file, jpegsToPdfBase64(jpegs));
  const uri = await cache.uri(file);
  if (!uri) throw new Error('the document was not kept');
  return shareFile(uri, 'application/pdf', file);
}

export const shareCard = async (card: DrawnView, name: string): Promise<boolean> =>
  shareFile(await captureFile(card), 'image/png', `${fileName(name)}.png`);
