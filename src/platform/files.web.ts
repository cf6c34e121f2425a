import { browserDelete, browserGet, browserPut } from './browser-db';
import { type Folder } from './files-types';

export type * from './files-types';

const TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  png: 'image/png',
  json: 'application/json',
  pdf: 'application/pdf',
};

function folder(store: 'documents' | 'cache'): Folder {
  // An object URL takes up memory until the page closes or revokes it, so each file gets only one.
  const shown = new Map<string, string>();
  const forget = (path: string) => {
    for (const [key, uri] of shown) {
      if (key !== path && !key.startsWith(`${path}/`)) continue;
      URL.revokeObjectURL(uri);
      shown.delete(key);
    }
  };
  const put = async (path: string, body: BlobPart) => {
    const type = TYPES[path.split('.').pop() ?? ''] ?? 'application/octet-stream';
    await browserPut(store, path, new Blob([body], { type }));
    forget(path);
  };
  const get = (path: string) => browserGet<Blob>(store, path);

  return {
    async uri(path) {
      const known = shown.get(path);
      if (known) return known;
      const blob = await get(path);
      if (!blob) return null;
      const uri = shown.get(path) ?? URL.createObjectURL(blob);
      shown.set(path, uri);
      return uri;
    },
    async read(path) {
      const blob = await get(path);
      return blob ? toBase64(blob) : null;
    },
    write: (path, base64) => put(path, fromBase64(base64)),
    writeText: (path, text) => put(path, text),
    async copy(from, to) {
      const blob = await get(from);
      if (!blob) throw new Error(`no file ${from}`);
      await put(to, blob);
    },
    namesBefore: async () => [],
    async remove(path) {
      await browserDelete(store, path);
      forget(path);
    },
  };
}

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (c) => c.charCodeAt(0));

export const toBase64 = (blob: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).replace(/^.*?,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });

export const documents = folder('documents');
export const cache = folder('cache');
/** Empty: in a browser, the addresses of cached pictures have no common beginning. */
export const cacheUri = (): string => '';
