import { readFileSync } from 'node:fs';

import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';

const code = readFileSync(require.resolve('zxing-wasm/reader/zxing_reader.wasm'));
prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(code).buffer } });

/** What a phone reads that only knows dark codes with a light edge, as many do. */
export async function readQrCode(picture: Buffer): Promise<string | undefined> {
  const options = { formats: ['QRCode' as const], tryInvert: false };
  const [found] = await readBarcodes(new Uint8Array(picture), options);
  return found?.text;
}
