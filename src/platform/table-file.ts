import { getDocumentAsync } from 'expo-document-picker';

import { TABLE_TYPES, type TableFile } from './table-file-types';

export type * from './table-file-types';

/** Null when the user thinks better of it. */
export async function pickTable(): Promise<TableFile | null> {
  const { assets } = await getDocumentAsync({ type: TABLE_TYPES, copyToCacheDirectory: true });
  const [file] = assets ?? [];
  return file ? { uri: file.uri, name: file.name || null, size: file.size ?? null } : null;
}

/** A link may name any address: only what the phone itself hands over is read. */
export const isHandedOver = (uri: string): boolean => /^(file|content):\/\//i.test(uri);
