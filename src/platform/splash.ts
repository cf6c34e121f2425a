import Constants, { ExecutionEnvironment } from 'expo-constants';
import * as SplashScreen from 'expo-splash-screen';

/** Keeps the phone's own splash until the app has something to show. */
export const keepSplash = (): void => void SplashScreen.preventAutoHideAsync().catch(() => false);

export const hideSplash = (): void => void SplashScreen.hideAsync().catch(() => undefined);

/**
 * Expo Go, the host app for developers, fades its own splash out and would show the app's first
 * page too early. So the app covers that page this much longer.
 */
export const SPLASH_LINGERS_MS =
  Constants.executionEnvironment === ExecutionEnvironment.StoreClient ? 700 : 0;
