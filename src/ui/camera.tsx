import { type ComponentProps, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { within } from '@/lib/within';
import {
  type CameraCapturedPicture,
  type CameraPictureOptions,
  CameraView,
} from '@/platform/camera';
import { currentStrings } from '@/strings';

import { Text } from './text';
import { Font, WHITE } from './theme';
import { useStrings } from './use-strings';

/** What takes the photos of a page. */
export interface Shutter {
  takePictureAsync: (options: CameraPictureOptions) => Promise<CameraCapturedPicture>;
}

const PATIENCE_MS = 10_000;

/** Waits for the camera to run: on Android, one that doesn't never answers. */
function waitingShutter(): Shutter & { start: (camera: CameraView) => void } {
  let start: (camera: CameraView) => void = () => {};
  const running = new Promise<CameraView>((resolve) => (start = resolve));
  return {
    start,
    async takePictureAsync(options) {
      const taking = running.then((camera) => camera.takePictureAsync(options));
      const photo = await within(PATIENCE_MS, taking, null);
      if (!photo) throw new Error(currentStrings().scan.cameraFailed);
      return photo;
    },
  };
}

interface CameraProps extends Omit<ComponentProps<typeof CameraView>, 'ref' | 'onMountError'> {
  ref?: Ref<Shutter>;
}

/** The phone's camera, or the reason why nothing is to be seen. */
export function Camera({ ref, onCameraReady, ...props }: CameraProps) {
  const { scan: t } = useStrings();
  const view = useRef<CameraView>(null);
  const [shutter] = useState(waitingShutter);
  const [failed, setFailed] = useState(false);
  useImperativeHandle(ref, () => shutter, [shutter]);
  return (
    <>
      <CameraView
        {...props}
        ref={view}
        style={StyleSheet.absoluteFill}
        facing="back"
        onCameraReady={() => {
          if (view.current) shutter.start(view.current);
          setFailed(false);
          onCameraReady?.();
        }}
        onMountError={() => setFailed(true)}
      />
      {failed && (
        <View style={s.failure}>
          <Text style={s.text}>{t.cameraFailed}</Text>
        </View>
      )}
    </>
  );
}

const s = StyleSheet.create({
  failure: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 60,
    pointerEvents: 'none',
  },
  text: {
    fontFamily: Font.medium,
    fontSize: 15,
    lineHeight: 22,
    color: WHITE,
    textAlign: 'center',
  },
});
