import { isAvailableAsync, shareAsync } from 'expo-sharing';

/** Hands a file to another app; false where the phone cannot. */
export async function shareFile(uri: string, mimeType: string): Promise<boolean> {
  if (!(await isAvailableAsync())) return false;
  await shareAsync(uri, { mimeType });
  return true;
}
