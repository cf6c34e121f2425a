import { getDocumentAsync } from 'expo-document-picker';

import { TABLE_TYPES, type TableFile } from './table-file-types';

export type * from './table-file-types';

/**
 * The browser's file dialog greys out each file whose type or ending isn't listed. Browsers may
 * know a table by another type than those in `TABLE_TYPES`, so the endings are listed, too.
 */
const ENDINGS = ['.xls', '.xlsx', '.csv', '.txt'];

/** Null if the user doesn't choose a file. */
export async function pickTable(): Promise<TableFile | null> {
  const { assets } = await getDocumentAsync({ type: [...TABLE_TYPES, ...ENDINGS], base64: false });
  const [file] = assets ?? [];
  return file ? { uri: file.uri, name: file.name || null, size: file.size ?? null } : null;
}

/** No other app hands a file to a browser's page. */
export const isHandedOver = (): boolean => false;
