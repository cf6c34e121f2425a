import { type View } from 'react-native';

import { captureFile, captureJpeg, type DrawnView } from '@/platform/capture';
import { cache } from '@/platform/files';

import { jpegsToPdfBase64 } from './pdf';

const QUALITY = 0.92;

/** Makes a text valid as a file name, since part of it comes from the service. */
const fileName = (name: string) => name.replace(/[/\\:*?"<>|\p{Cc}]/gu, '-');

export interface StatementFile {
  uri: string;
  type: string;
  name: string;
}

/** Makes one document of all pages. If one isn't drawn, this fails instead of leaving it out. */
export async function fileOfPages(
  pages: (View | null)[],
  count: number,
  name: string,
): Promise<StatementFile> {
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
  return { uri, type: 'application/pdf', name: file };
}

export const fileOfCard = async (card: DrawnView, name: string): Promise<StatementFile> => ({
  uri: await captureFile(card),
  type: 'image/png',
  name: `${fileName(name)}.png`,
});
