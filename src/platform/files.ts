import { Directory, File, Paths } from 'expo-file-system';

import { type Folder } from './files-types';

export type * from './files-types';

function folder(root: () => Directory): Folder {
  const file = (path: string) => new File(root(), ...path.split('/'));
  const fresh = (path: string) => {
    const made = file(path);
    made.create({ intermediates: true, overwrite: true });
    return made;
  };
  return {
    async uri(path) {
      const { exists, uri } = file(path);
      return exists ? uri : null;
    },
    async read(path) {
      const found = file(path);
      return found.exists ? found.base64() : null;
    },
    async write(path, base64) {
      fresh(path).write(base64, { encoding: 'base64' });
    },
    async writeText(path, text) {
      fresh(path).write(text);
    },
    async copy(from, to) {
      await file(from).copy(fresh(to), { overwrite: true });
    },
    async namesBefore(path, time) {
      const found = new Directory(root(), ...path.split('/'));
      const files = found.exists ? found.list().filter((entry) => entry instanceof File) : [];
      return files
        .filter(({ modificationTime }) => modificationTime && modificationTime < time)
        .map(({ name }) => name);
    },
    async remove(path) {
      const asFile = file(path);
      if (asFile.exists) return asFile.delete();
      const asFolder = new Directory(root(), ...path.split('/'));
      if (asFolder.exists) asFolder.delete();
    },
  };
}

export const documents = folder(() => Paths.document);
export const cache = folder(() => Paths.cache);
export const cacheUri = (): string => Paths.cache.uri;
