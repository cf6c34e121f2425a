/*
 * Checks how `Camera` answers a photo request made through its ref, with `expo-camera` replaced by
 * a class that draws nothing. On each render the fake puts its props into `phone.tell`, so a test
 * plays the camera by calling `onCameraReady` itself.
 */
import { act, render } from '@testing-library/react-native';
import { createRef } from 'react';

import { strings } from '@/strings';

import { Camera, type Shutter } from './camera';

const { cameraFailed } = strings('zh').scan;

/** Stands for the camera. As on Android, a photo that is asked for before it runs never comes. */
const phone = {
  takes: null as ((options: { imageType?: string }) => Promise<object>) | null,
  tell: {} as Record<string, () => void>,
};
jest.mock('expo-camera', () => {
  const { Component } = jest.requireActual('react');
  return {
    CameraView: class CameraView extends Component {
      /**
       * Reads `phone.takes` at the time of the call, so a test can set it after rendering. While
       * it is null, the promise stays pending for good.
       */
      takePictureAsync = (options: object) => phone.takes?.(options) ?? new Promise(() => {});
      render() {
        phone.tell = (this as unknown as { props: typeof phone.tell }).props;
        return null;
      }
    },
  };
});

function openCamera() {
  const shutter = createRef<Shutter>();
  phone.takes = null;
  render(<Camera ref={shutter} onFail={() => undefined} />);
  return { shoot: () => shutter.current!.takePictureAsync({}) };
}

test('a photo that is asked for before the camera runs is taken once it does', async () => {
  const photo = openCamera().shoot();
  // A browser's camera gives a PNG, unless it is asked for something smaller.
  phone.takes = async ({ imageType = 'png' }) => ({ uri: `cover.${imageType}` });
  await act(async () => phone.tell.onCameraReady!());
  // The request named no type, so `jpg` can only come from the shutter's own default.
  expect(await photo).toEqual({ uri: 'cover.jpg' });
});

test('a camera that never answers is waited for no longer than ten seconds', async () => {
  jest.useFakeTimers();
  const { shoot } = openCamera();
  // Caught at once, so that the rejection doesn't count as unhandled while the clock advances.
  const failures = [shoot().catch(String)];
  await act(async () => phone.tell.onCameraReady!());
  failures.push(shoot().catch(String));
  // The fake clock stood still between the two requests, so this one step ends both waits.
  await jest.advanceTimersByTimeAsync(10_000);
  const failure = String(new Error(cameraFailed));
  expect(await Promise.all(failures)).toEqual([failure, failure]);
  jest.useRealTimers();
});
