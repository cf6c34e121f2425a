/*
 * Keeps each named folder as a real directory inside the database folder. Paths are worked out
 * anew at each call, so the files follow whenever that folder changes.
 */
import { mkdir, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';

import { type Folder } from '@/platform/files-types';

import { databaseFolder } from './sqlite';

/** Real files beside the test's database. */
function folder(name: string): Folder {
  const at = (path: string) => join(databaseFolder(), name, path);
  const read = (path: string) =>
    readFile(at(path)).catch((error: NodeJS.ErrnoException) => {
      // Only a missing file counts as null. Other failures, such as reading a directory, still
      // reach the caller.
      if (error.code === 'ENOENT') return null;
      throw error;
    });
  const write = async (path: string, bytes: Buffer) => {
    await mkdir(dirname(at(path)), { recursive: true });
    await writeFile(at(path), bytes);
  };
  return {
    // An empty file has a uri too, since even an empty `Buffer` is truthy.
    uri: async (path) => ((await read(path)) ? `file://${at(path)}` : null),
    read: async (path) => (await read(path))?.toString('base64') ?? null,
    write: (path, base64) => write(path, Buffer.from(base64, 'base64')),
    writeText: (path, text) => write(path, Buffer.from(text)),
    copy: async (from, to) => write(to, await readFile(at(from))),
    async namesBefore(path, time) {
      const names = await readdir(at(path)).catch(() => []);
      const times = await Promise.all(names.map((name) => stat(join(at(path), name))));
      // `Promise.all` keeps the order of `names`, so `no` finds the time of the same file.
      return names.filter((_, no) => times[no]!.mtimeMs < time);
    },
    remove: (path) => rm(at(path), { recursive: true, force: true }),
  };
}

export const documents = folder('documents');
export const cache = folder('cache');
export const cacheUri = () => `file://${databaseFolder()}/cache/`;
