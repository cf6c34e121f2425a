// This import brings a barcode reader for browsers that have none. Without it, the camera would
// load one only when it opens.
import { prepareZXingModule } from 'barcode-detector';
import { Asset } from 'expo-asset';
import { useEffect, useState } from 'react';
import reader from 'zxing-wasm/reader/zxing_reader.wasm';

import { onAppActive } from './app-state';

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

/** The camera that the browser has given last. */
let given: MediaStream | undefined;

// Missing on pages that may not use the camera.
const { mediaDevices } = navigator;
if (mediaDevices) {
  const ask = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => (given = await ask(wanted));
}

/**
 * Turns the camera off. `CameraView` does so by itself, unless it was taken off the page while the
 * camera was still starting.
 */
export const turnOff = (): void => given?.getTracks().forEach((track) => track.stop());

/** How long a browser may take to give the camera back. */
const GIVE_BACK_MS = 1000;

/**
 * Counts how often the camera had to start anew. Once the phone was locked, or another app has used
 * the camera, some browsers never give it back: the picture would stay black.
 */
export function useCameraRestarts(): number {
  const [restarts, setRestarts] = useState(0);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const leave = onAppActive((active) => {
      clearTimeout(timer);
      const video = document.querySelector('video');
      const track = (video?.srcObject as MediaStream | null | undefined)?.getVideoTracks()[0];
      // A camera that is still starting has no track yet.
      if (!active || !video || !track) return;
      const { currentTime } = video;
      timer = setTimeout(() => {
        const isStill = video.currentTime === currentTime;
        if (isStill || track.muted || track.readyState === 'ended') setRestarts((n) => n + 1);
      }, GIVE_BACK_MS);
    });
    return () => {
      clearTimeout(timer);
      leave();
    };
  }, []);
  return restarts;
}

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
