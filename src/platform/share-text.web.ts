import { copyText } from './clipboard';

/** Hands a text to another app, or copies it in browsers that can't share. */
export async function shareText(message: string): Promise<boolean> {
  if (!navigator.share) {
    await copyText(message);
    return false;
  }
  await navigator.share({ text: message }).catch((error: Error) => {
    // The user has closed the list of apps without choosing one. That is no failure.
    if (error.name !== 'AbortError') throw error;
  });
  return true;
}
