/*
 * Checks that `pickPhotos` settles only after the wait that follows the camera, whether the camera
 * resolves or rejects.
 */
import { pickPhotos } from './picker';

/**
 * Jest lifts `jest.mock` above these constants, so its factory wraps them in functions that look
 * them up only when called.
 */
const mockGranted = async () => ({ granted: true });
const mockCamera = jest.fn<Promise<{ assets: null }>, []>();
jest.mock('expo-image-picker', () => ({
  requestCameraPermissionsAsync: () => mockGranted(),
  launchCameraAsync: () => mockCamera(),
}));

test.each([
  ['was cancelled', async () => ({ assets: null }), { kind: 'cancelled' }],
  ['can’t store the photo', () => Promise.reject(new Error('full')), new Error('full')],
])(
  'an iPhone’s camera has left the screen before a sheet opens or closes after it: it %s',
  async (_, end, told) => {
    jest.useFakeTimers();
    mockCamera.mockImplementation(end);
    const heard = jest.fn();
    void pickPhotos('camera').then(heard, heard);
    // The system's window takes about half a second to slide away.
    await jest.advanceTimersByTimeAsync(500);
    expect(mockCamera).toHaveBeenCalled();
    expect(heard).not.toHaveBeenCalled();
    // Now 1000 ms have passed in all, more than the 600 ms wait.
    await jest.advanceTimersByTimeAsync(500);
    expect(heard).toHaveBeenCalledWith(told);
  },
);
