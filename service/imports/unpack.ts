import { deflateRawSync, inflateRawSync } from 'node:zlib';

import { CFB } from '@e965/xlsx';

let room = 1;

/** Whatever sizes an archive lists, the reader of spreadsheets unpacks no more than so many bytes. */
export const mayUnpack = (bytes: number): void => void (room = bytes);

/** The reader takes it for Node's own class. */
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
