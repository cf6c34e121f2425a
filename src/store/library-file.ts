import { documents } from '@/platform/files';

/** The library is one of these two files. When it is damaged, the other one takes its place. */
const FIRST = 'quarlo.db';
const SECOND = 'quarlo-2.db';

/** As long as this file exists, the library is the second of the two. */
const IS_SECOND = 'second-library';

export async function libraryFile(): Promise<{ name: string; aside: string }> {
  const isSecond = (await documents.read(IS_SECOND)) !== null;
  return isSecond ? { name: SECOND, aside: FIRST } : { name: FIRST, aside: SECOND };
}

/** Makes the other one of the two files the library. */
export async function swapLibraryFile(): Promise<void> {
  const { name } = await libraryFile();
  if (name === FIRST) await documents.writeText(IS_SECOND, 'yes');
  else await documents.remove(IS_SECOND);
}
