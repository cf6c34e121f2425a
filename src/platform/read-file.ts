import { File } from 'expo-file-system';
import { readAsStringAsync } from 'expo-file-system/legacy';

/**
 * Reads a whole file as base64. Some apps that hand over a file support only one of these two ways
 * to read it.
 */
export const readFile = (uri: string): Promise<string> =>
  new File(uri).base64().catch(() => readAsStringAsync(uri, { encoding: 'base64' }));
