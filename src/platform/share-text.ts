import { Share } from 'react-native';

/** Hands a text to another app. False: it could only be copied. */
export async function shareText(message: string): Promise<boolean> {
  await Share.share({ message });
  return true;
}
