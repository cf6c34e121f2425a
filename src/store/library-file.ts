import { documents } from '@/platform/files';

/** A damaged file keeps its name, and the library goes on under the other one. */
const FIRST = 'quarlo.db';
const SECOND = 'quarlo-2.db';

/** A file that is there for as long as the second name is the library's. */
const IS_SECOND = 'second-library';

export async function libraryFile(): Promise<{ name: string; aside: string }> {
  const isSecond = (await documents.read(IS_SECOND)) !== null;
  return isSecond ? { name: SECOND, aside: FIRST } : { name: FIRST, aside: SECOND };
}

/** From now on the library is the one that stood aside. */
export async function swapLibraryFile(): Promise<void> {
  const { name } = await libraryFile();
  if (name === FIRST) await documents.writeText(IS_SECOND, 'yes');
  else await documents.remove(IS_SECOND);
}
