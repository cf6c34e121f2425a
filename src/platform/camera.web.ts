// This import brings a barcode reader for browsers that have none. Without it, the camera would
// load one only when it opens.
import { prepareZXingModule } from 'barcode-detector';
import { Asset } from 'expo-asset';
import reader from 'zxing-wasm/reader/zxing_reader.wasm';

export { CameraView, useCameraPermissions } from 'expo-camera';
export type { BarcodeType, CameraCapturedPicture, CameraPictureOptions } from 'expo-camera';

/**
 * Browsers report too early that the camera runs: it has no picture yet, and the very first one is
 * black. So this waits until the video has moved on.
 */
export const firstPicture = (): Promise<void> =>
  new Promise((resolve) => {
    const video = document.querySelector('video');
    if (video) video.addEventListener('timeupdate', () => resolve(), { once: true });
    else resolve();
  });

/** Whether a running camera can change which kinds of codes it looks for. */
export const SCANNER_CAN_CHANGE = false;

const readerUri = Asset.fromModule(reader).uri;

// The reader would otherwise be fetched from a server on the internet, which fails offline.
prepareZXingModule({
  overrides: {
    locateFile: (file: string, folder: string) =>
      file.endsWith('.wasm') ? readerUri : folder + file,
  },
});
