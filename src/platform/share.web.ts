import { type SharedWith } from './share';

/**
 * Browsers only share for some seconds after a tap. Those that can't share at all save the file
 * instead, at any time.
 */
export const mayShareNow = (): boolean =>
  !navigator.canShare || navigator.userActivation?.isActive !== false;

/**
 * Android's web view, in which chat programs open their links. It doesn't save files, and says
 * nothing about that.
 */
const isWebView = () => navigator.userAgent.includes('; wv)');

/**
 * Hands a file to another app, or saves it. Where a message belongs to the file, it goes out with it,
 * or alone where the browser shares no files. False if nothing has been shared or saved.
 */
export async function shareFile(
  uri: string,
  mimeType: string,
  { name = `wrenfold.${mimeType.split('/').pop()}`, message }: SharedWith = {},
): Promise<boolean> {
  const file = new File([await (await fetch(uri)).blob()], name, { type: mimeType });
  const ways: ShareData[] = [{ files: [file], text: message }];
  if (message) ways.push({ text: message });
  const data = ways.find((one) => navigator.canShare?.(one));
  if (data) {
    try {
      await navigator.share(data);
      return true;
    } catch (error) {
      const { name: why } = error as Error;
      // The user has closed the list of apps without choosing one. That is no failure.
      if (why === 'AbortError') return true;
      // Browsers only share right after a tap. If the file came too late for that, it is saved.
      if (why !== 'NotAllowedError') throw error;
    }
  }
  // Saved, the file would have lost its message.
  if (message || isWebView()) return false;
  const link = document.createElement('a');
  link.href = uri;
  link.download = name;
  link.click();
  return true;
}
