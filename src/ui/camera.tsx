import { type ComponentProps, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';

import { within } from '@/lib/within';
import {
  type CameraCapturedPicture,
  type CameraPictureOptions,
  CameraView,
  firstPicture,
  turnOff,
  useCameraRestarts,
} from '@/platform/camera';
import {
  type CameraAccess,
  type CameraAsk,
  forgetAllowed,
  useCameraAccess,
} from '@/platform/camera-access';
import { currentStrings, type UiStrings } from '@/strings';

/** Takes photos with the camera of a page. */
export interface Shutter {
  takePictureAsync: (options: CameraPictureOptions) => Promise<CameraCapturedPicture>;
}

const PATIENCE_MS = 10_000;

/** Takes a photo only once the camera runs. Asked earlier, a camera on Android never answers. */
function waitingShutter(): Shutter & { start: (camera: CameraView) => void } {
  let start: (camera: CameraView) => void = () => {};
  const running = new Promise<CameraView>((resolve) => (start = resolve));
  return {
    start,
    async takePictureAsync(options) {
      // A browser's camera would give a PNG, of many times the size.
      const asked = { imageType: 'jpg', ...options } as const;
      const taking = running.then((camera) => camera.takePictureAsync(asked));
      const photo = await within(PATIENCE_MS, taking, null);
      if (!photo) throw new Error(currentStrings().scan.cameraFailed);
      return photo;
    },
  };
}

interface CameraProps extends Omit<ComponentProps<typeof CameraView>, 'ref' | 'onMountError'> {
  ref?: Ref<Shutter>;
  /**
   * Called when the camera can't be opened. Stop drawing this component then: some phones still
   * report later that the camera runs.
   */
  onFail: () => void;
}

export function Camera(props: CameraProps) {
  return <StartedCamera key={useCameraRestarts()} {...props} />;
}

function StartedCamera({ ref, onCameraReady, onFail, ...props }: CameraProps) {
  const view = useRef<CameraView>(null);
  const [shutter] = useState(waitingShutter);
  useImperativeHandle(ref, () => shutter, [shutter]);
  const begin = async () => {
    if (!view.current) return turnOff();
    await firstPicture();
    if (!view.current) return;
    shutter.start(view.current);
    onCameraReady?.();
  };
  return (
    <CameraView
      {...props}
      ref={view}
      style={StyleSheet.absoluteFill}
      facing="back"
      onCameraReady={() => void begin()}
      onMountError={() => {
        forgetAllowed();
        onFail();
      }}
    />
  );
}

/** Why there can be no camera. Null where it only has to be allowed. */
export const cameraTrouble = (access: CameraAccess, t: UiStrings['scan']): string | null =>
  access === 'none' ? t.noCamera : access === 'broken' ? t.cameraFailed : null;

/** Whether a page may show the camera. After `fail`, the answer is that it is broken. */
export function useCamera(): CameraAsk & { fail: () => void } {
  const asked = useCameraAccess();
  const [failed, setFailed] = useState(false);
  return { ...asked, access: failed ? 'broken' : asked.access, fail: () => setFailed(true) };
}
