import { prepareZXingModule } from 'barcode-detector/ponyfill';
import { Asset } from 'expo-asset';
import reader from 'zxing-wasm/reader/zxing_reader.wasm';

export { CameraView, useCameraPermissions } from 'expo-camera';
export type { BarcodeType, CameraCapturedPicture, CameraPictureOptions } from 'expo-camera';

/** Whether a running camera can be told to look for other codes. */
export const SCANNER_CAN_CHANGE = false;

const readerUri = Asset.fromModule(reader).uri;
// Pages are loaded ahead, and this with them: the first scan may be one without a connection.
void fetch(readerUri).catch(() => undefined);

// The reader would otherwise be fetched from outside, which fails offline.
prepareZXingModule({
  overrides: {
    locateFile: (file: string, folder: string) =>
      file.endsWith('.wasm') ? readerUri : folder + file,
  },
});
