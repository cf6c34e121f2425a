import { File } from 'expo-file-system';
import { readAsStringAsync } from 'expo-file-system/legacy';

/** A whole file as base64; some providers open theirs to one of the two ways only. */
export const readFile = (uri: string): Promise<string> =>
  new File(uri).base64().catch(() => readAsStringAsync(uri, { encoding: 'base64' }));
