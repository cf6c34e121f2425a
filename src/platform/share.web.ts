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

/** Hands a file to another app, or saves it. False if the browser can do neither. */
export async function shareFile(
  uri: string,
  mimeType: string,
  { name = `wrenfold.${mimeType.split('/').pop()}`, message }: SharedWith = {},
): Promise<boolean> {
  const file = new File([await (await fetch(uri)).blob()], name, { type: mimeType });
  if (navigator.canShare?.({ files: [file] })) {
    try {
      await navigator.share({ files: [file], text: message });
      return true;
    } catch (error) {
      const { name: why } = error as Error;
      // The user has closed the list of apps without choosing one. That is no failure.
      if (why === 'AbortError') return true;
      // Browsers only share right after a tap. If the file came too late for that, it is saved.
      if (why !== 'NotAllowedError') throw error;
    }
  }
  if (isWebView()) return false;
  const link = document.createElement('a');
  link.href = uri;
  link.download = name;
  link.click();
  return true;
}
