// Stands in where a browser has no reader: the camera would load one only when it opens.
import { prepareZXingModule } from 'barcode-detector';
import { Asset } from 'expo-asset';
import reader from 'zxing-wasm/reader/zxing_reader.wasm';

export { CameraView, useCameraPermissions } from 'expo-camera';
export type { BarcodeType, CameraCapturedPicture, CameraPictureOptions } from 'expo-camera';

/** A browser says that the camera runs before there is a picture, and the very first one is black. */
export const firstPicture = (): Promise<void> =>
  new Promise((resolve) => {
    const video = document.querySelector('video');
    if (video) video.addEventListener('timeupdate', () => resolve(), { once: true });
    else resolve();
  });

/** Whether a running camera can be told to look for other codes. */
export const SCANNER_CAN_CHANGE = false;

const readerUri = Asset.fromModule(reader).uri;

// The reader would otherwise be fetched from outside, which fails offline.
prepareZXingModule({
  overrides: {
    locateFile: (file: string, folder: string) =>
      file.endsWith('.wasm') ? readerUri : folder + file,
  },
});
