import { getDocumentAsync } from 'expo-document-picker';

import { TABLE_TYPES, type TableFile } from './table-file-types';

export type * from './table-file-types';

/** A browser greys out what is none of its types, and names them in its own way. */
const ENDINGS = ['.xls', '.xlsx', '.csv', '.txt'];

/** Null when the user thinks better of it. */
export async function pickTable(): Promise<TableFile | null> {
  const { assets } = await getDocumentAsync({ type: [...TABLE_TYPES, ...ENDINGS], base64: false });
  const [file] = assets ?? [];
  return file ? { uri: file.uri, name: file.name || null, size: file.size ?? null } : null;
}

/** No other app hands a file to a browser's page. */
export const isHandedOver = (): boolean => false;
