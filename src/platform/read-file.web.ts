/*
 * Fetches the address and turns the whole body into base64.
 */
import { toBase64 } from './files.web';

export const readFile = async (uri: string): Promise<string> =>
  toBase64(await (await fetch(uri)).blob());
