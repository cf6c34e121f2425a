import Constants, { ExecutionEnvironment } from 'expo-constants';
import * as SplashScreen from 'expo-splash-screen';

/** Keeps the phone's own splash until the app has something to show. */
export const keepSplash = (): void => void SplashScreen.preventAutoHideAsync().catch(() => false);

export const hideSplash = (): void => void SplashScreen.hideAsync().catch(() => undefined);

/** The host app for developers fades its own splash, and shows what lies below too early. */
export const SPLASH_LINGERS_MS =
  Constants.executionEnvironment === ExecutionEnvironment.StoreClient ? 700 : 0;
