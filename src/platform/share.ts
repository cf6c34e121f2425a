import { isAvailableAsync, shareAsync } from 'expo-sharing';

/** Only some browsers share nothing unless the user has just tapped. */
export const mayShareNow = (): boolean => true;

/**
 * Hands a file to another app; false if the phone can't do so. Only browsers use `_name`: a phone
 * keeps the file's own name.
 */
export async function shareFile(uri: string, mimeType: string, _name?: string): Promise<boolean> {
  if (!(await isAvailableAsync())) return false;
  const isPdf = mimeType === 'application/pdf';
  await shareAsync(uri, { mimeType, UTI: isPdf ? 'com.adobe.pdf' : undefined });
  return true;
}
