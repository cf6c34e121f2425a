import { getDocumentAsync } from 'expo-document-picker';
import { File } from 'expo-file-system';
import { readAsStringAsync } from 'expo-file-system/legacy';

import { TABLE_TYPES, type TableFile } from './table-file-types';

export type * from './table-file-types';

/** Null when the user thinks better of it. */
export async function pickTable(): Promise<TableFile | null> {
  const { assets } = await getDocumentAsync({ type: TABLE_TYPES, copyToCacheDirectory: true });
  const [file] = assets ?? [];
  return file ? { uri: file.uri, name: file.name || null, size: file.size ?? null } : null;
}

/** The whole file as base64; some providers open their files to one of the two ways only. */
export const readWhole = (uri: string): Promise<string> =>
  new File(uri).base64().catch(() => readAsStringAsync(uri, { encoding: 'base64' }));

/** A link may name any address: only what the phone itself hands over is read. */
export const isHandedOver = (uri: string): boolean => /^(file|content):\/\//i.test(uri);
