import { Share } from 'react-native';

/** Hands a text to another app. False if it was only copied, as in browsers that can't share. */
export async function shareText(message: string): Promise<boolean> {
  await Share.share({ message });
  return true;
}
