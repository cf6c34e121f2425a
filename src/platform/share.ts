import { isAvailableAsync, shareAsync } from 'expo-sharing';

/** Only some browsers share nothing unless the user has just tapped. */
export const mayShareNow = (): boolean => true;

export interface SharedWith {
  /** The file's name. */
  name?: string;
  /** A text that belongs to the file. */
  message?: string;
}

/**
 * Hands a file to another app; false if the phone can't do so. Only browsers use `_more`: a phone
 * shares nothing but the file, under its own name.
 */
export async function shareFile(
  uri: string,
  mimeType: string,
  _more?: SharedWith,
): Promise<boolean> {
  if (!(await isAvailableAsync())) return false;
  const isPdf = mimeType === 'application/pdf';
  await shareAsync(uri, { mimeType, UTI: isPdf ? 'com.adobe.pdf' : undefined });
  return true;
}
