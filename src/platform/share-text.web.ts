import { copyText } from './clipboard';

/** Browsers without a way to share still have a clipboard. */
export async function shareText(message: string): Promise<boolean> {
  if (!navigator.share) {
    await copyText(message);
    return false;
  }
  await navigator.share({ text: message }).catch((error: Error) => {
    // Nobody was chosen: that is an answer too.
    if (error.name !== 'AbortError') throw error;
  });
  return true;
}
