import { useCameraPermissions } from 'expo-camera';
import { useEffect } from 'react';
import { Linking } from 'react-native';

import { onAppActive } from './app-state';
import { type CameraAsk } from './camera-access-types';

export type * from './camera-access-types';

const openSettings = () => void Linking.openSettings().catch(() => undefined);

/** Only browsers forget whether the app may use the camera, so only there the app remembers it. */
export const forgetAllowed = (): void => {};

/**
 * Whether the app may use the camera. While it may not, this checks again whenever the user comes
 * back to the app, perhaps from the settings.
 */
export function useCameraAccess(): CameraAsk {
  const [permission, ask, look] = useCameraPermissions();
  const isMissing = permission?.granted === false;
  useEffect(
    () => (isMissing ? onAppActive((active) => void (active && look())) : undefined),
    [isMissing, look],
  );
  const missing = permission?.canAskAgain ? 'askable' : 'blocked';
  return {
    access: !permission ? 'unknown' : permission.granted ? 'granted' : missing,
    ask: () => void ask(),
    openSettings,
  };
}
