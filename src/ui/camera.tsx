import { type ComponentProps, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';

import { listenerSet } from '@/lib/signal';
import { within } from '@/lib/within';
import { onAppActive } from '@/platform/app-state';
import {
  type CameraCapturedPicture,
  type CameraPictureOptions,
  CameraView,
  firstPicture,
  turnOff,
  useCameraRestarts,
} from '@/platform/camera';
import { type CameraAsk, forgetAllowed, useCameraAccess } from '@/platform/camera-access';
import { useCameraRest } from '@/platform/camera-rest';
import { currentStrings, type UiStrings } from '@/strings';

import { Text } from './text';
import { blackA, Font, Radius, themedStyles } from './theme';
import { useStrings } from './use-strings';
import { WindowLayer } from './window-layer';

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

const starts = listenerSet();

/**
 * Calls `listener` when the camera starts, or goes on after a pause. The last book may still lie
 * under it, and must not count as a new scan.
 */
export function onCameraReturn(listener: () => void): () => void {
  const stops = [onAppActive(listener), starts.add(listener)];
  return () => stops.forEach((stop) => stop());
}

export function Camera({ onBarcodeScanned: onCode, ...props }: CameraProps) {
  const restarts = useCameraRestarts();
  const { rests, wake, noteCode } = useCameraRest();
  const read: typeof onCode = (code) => {
    noteCode(code.data);
    onCode?.(code);
  };
  if (rests) return <RestingCamera onPress={wake} />;
  return <StartedCamera key={restarts} {...props} onBarcodeScanned={onCode && read} />;
}

/** Covers the whole page, so that the touch that brings the picture back does nothing else. */
function RestingCamera({ onPress }: { onPress: () => void }) {
  const s = useStyles();
  const { keepScanning } = useStrings().setIsbn;
  return (
    <WindowLayer open onBack={onPress}>
      <Pressable
        // Screen readers say the button, and the enter key presses it.
        ref={(button) => button?.focus()}
        accessibilityRole="button"
        onPress={onPress}
        style={s.resting}
      >
        <Text style={s.keepScanning}>{keepScanning}</Text>
      </Pressable>
    </WindowLayer>
  );
}

function StartedCamera({ ref, onCameraReady, onFail, onBarcodeScanned, ...props }: CameraProps) {
  const view = useRef<CameraView>(null);
  const runs = useRef(false);
  const [shutter] = useState(waitingShutter);
  useImperativeHandle(ref, () => shutter, [shutter]);
  const begin = async () => {
    if (!view.current) return turnOff();
    // A slow camera takes seconds until then.
    await firstPicture();
    if (!view.current) return;
    runs.current = true;
    starts.call();
    shutter.start(view.current);
    onCameraReady?.();
  };
  const read: typeof onBarcodeScanned = (code) => {
    // A code may be read a moment before the first picture is reported.
    if (!runs.current) starts.call();
    onBarcodeScanned?.(code);
  };
  return (
    <CameraView
      {...props}
      onBarcodeScanned={onBarcodeScanned && read}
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

/** Why there can be no camera. Null where the app can ask for it, or open the phone's settings. */
export function cameraTrouble(
  { access, openSettings }: CameraAsk,
  t: UiStrings['scan'],
): string | null {
  if (access === 'blocked' && !openSettings) return t.browserBlocksCamera;
  return access === 'none' ? t.noCamera : access === 'broken' ? t.cameraFailed : null;
}

/** Whether a page may show the camera. After `fail`, the answer is that it is broken. */
export function useCamera(): CameraAsk & { fail: () => void } {
  const asked = useCameraAccess();
  const [failed, setFailed] = useState(false);
  // It has failed because the user was just blocking it, and is fine once it is allowed again.
  if (failed && asked.access !== 'granted') setFailed(false);
  return { ...asked, access: failed ? 'broken' : asked.access, fail: () => setFailed(true) };
}

const useStyles = themedStyles((c) => ({
  resting: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: blackA(0.7),
  },
  keepScanning: {
    paddingVertical: 13,
    paddingHorizontal: 28,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
    fontFamily: Font.semibold,
    fontSize: 16,
    lineHeight: 22,
    color: c.onAccent,
  },
}));
