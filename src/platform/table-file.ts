import { getDocumentAsync } from 'expo-document-picker';

import { TABLE_TYPES, type TableFile } from './table-file-types';

export type * from './table-file-types';

/** Null if the user doesn't choose a file. */
export async function pickTable(): Promise<TableFile | null> {
  const { assets } = await getDocumentAsync({ type: TABLE_TYPES, copyToCacheDirectory: true });
  const [file] = assets ?? [];
  return file ? { uri: file.uri, name: file.name || null, size: file.size ?? null } : null;
}

/**
 * Whether the address is a file on the phone, as other apps hand them over. A link to the app may
 * name any other address, which must not be opened.
 */
export const isHandedOver = (uri: string): boolean => /^(file|content):\/\//i.test(uri);
