import { pickPhotos } from './picker';

const mockGranted = async () => ({ granted: true });
const mockCamera = jest.fn(async () => ({ assets: null }));
jest.mock('expo-image-picker', () => ({
  requestCameraPermissionsAsync: () => mockGranted(),
  launchCameraAsync: () => mockCamera(),
}));

test('an iPhone’s camera has left the screen before a sheet opens or closes after it', async () => {
  jest.useFakeTimers();
  const heard = jest.fn();
  void pickPhotos('camera').then(heard);
  // The system's window takes about half a second to slide away.
  await jest.advanceTimersByTimeAsync(500);
  expect(mockCamera).toHaveBeenCalled();
  expect(heard).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(500);
  expect(heard).toHaveBeenCalledWith({ kind: 'cancelled' });
});
