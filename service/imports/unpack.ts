import { deflateRawSync, inflateRawSync } from 'node:zlib';

import { CFB } from '@e965/xlsx';

let room = 1;

/**
 * Sets how many bytes the library that reads spreadsheets may unpack from now on, whatever sizes an
 * archive claims to have.
 */
export const mayUnpack = (bytes: number): void => void (room = bytes);

/** The library uses this class in place of Node's own, so that the limit holds. */
class InflateRaw {
  bytesRead = 0;

  _processChunk(packed: Uint8Array): Buffer {
    const options = { maxOutputLength: room, info: true };
    const { buffer, engine } = inflateRawSync(packed, options) as unknown as {
      buffer: Buffer;
      engine: { bytesWritten: number };
    };
    this.bytesRead = engine.bytesWritten;
    room -= buffer.length;
    return buffer;
  }
}

CFB.utils.use_zlib({ InflateRaw, deflateRawSync });
