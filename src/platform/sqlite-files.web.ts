// @ts-expect-error This module of the library has no types.
import { AccessHandlePoolVFS } from '../../node_modules/expo-sqlite/web/wa-sqlite/AccessHandlePoolVFS.js';

/**
 * SQLite reaches a browser's files through this module: `metro.config.js` puts it in the place of
 * the library's own, which it hands on.
 *
 * SQLite can't wait for an answer. But before Chrome 108 and Safari 16.4, a browser answers some
 * questions about an open file with a promise, and lets nobody read or write until that resolves. In
 * such a browser, this module asks only once how long the file is and then counts for itself. It
 * writes zeros over the part to be cut off, and never flushes: what has been written outlives the
 * browser's own end anyway.
 */
interface OpenFile {
  getSize: () => number | Promise<number>;
  write: (bytes: Uint8Array, to: { at: number }) => number;
}
interface ClosedFile {
  createSyncAccessHandle: () => Promise<OpenFile>;
}

const files = FileSystemFileHandle.prototype as unknown as ClosedFile;
const { createSyncAccessHandle } = files;

files.createSyncAccessHandle = async function (this: ClosedFile) {
  const file = await createSyncAccessHandle.call(this);
  const answer = file.getSize();
  if (typeof answer === 'number') return file;
  let size = await answer;
  const write = file.write.bind(file);
  return Object.assign(file, {
    getSize: () => size,
    write(bytes: Uint8Array, to: { at: number }) {
      const written = write(bytes, to);
      size = Math.max(size, to.at + written);
      return written;
    },
    truncate(to: number) {
      write(new Uint8Array(Math.abs(size - to)), { at: Math.min(size, to) });
      size = to;
    },
    flush() {},
  });
};

// Safari before 16.4 can't go through a folder by itself.
const folders = FileSystemDirectoryHandle.prototype;
folders[Symbol.asyncIterator] ??= folders.entries;

/**
 * SQLite needs this many files. The library makes them only if it finds none. If the app's very first
 * start was cut off meanwhile, for instance by a reload, the missing ones are made here. Otherwise the
 * database could never be opened.
 */
const FILES = 6;
interface FilePool {
  isReady: () => Promise<boolean>;
  getCapacity: () => number;
  addCapacity: (files: number) => Promise<number>;
}
const pool: FilePool = AccessHandlePoolVFS.prototype;
const { isReady } = pool;
pool.isReady = async function (this: FilePool) {
  await isReady.call(this);
  await this.addCapacity(FILES - this.getCapacity());
  return true;
};

export { AccessHandlePoolVFS };
