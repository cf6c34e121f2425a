import { cache, cacheUri } from '@/platform/files';
import { randomUuid } from '@/platform/random';

/**
 * An address in a browser ends with its page. Behind this it names the file, which has another one in
 * the next; `kvForgotten` also knows by "file:" that it is needed.
 */
const FILE = '#file:';

/** A picked photo's address, or in a browser that of its smaller picture, which lasts. */
export async function lastingUri(uri: string, smaller: string): Promise<string> {
  if (!uri.startsWith('blob:')) return uri;
  const file = `ImagePicker/${randomUuid()}.jpg`;
  try {
    await cache.write(file, smaller);
    return `${await cache.uri(file)}${FILE}${file}`;
  } catch {
    return uri;
  }
}

/** A kept text with the addresses that its photos have now: on iOS an update of the app moves them. */
export async function withFilesNow(text: string): Promise<string> {
  let now = text.replace(/file:[^"]*?\/Library\/Caches\//g, cacheUri);
  for (const [address, file] of text.matchAll(/blob:[^"]*#file:([^"]*)/g)) {
    const uri = await cache.uri(file!).catch(() => null);
    if (uri) now = now.replace(address, `${uri}${FILE}${file}`);
  }
  return now;
}
