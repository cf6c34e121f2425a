import { BackHandler } from 'react-native';

/**
 * Listens to the phone's back button. The newest listener hears of it first; if it returns true,
 * the others don't.
 */
export const onBack = (listener: () => boolean): (() => void) =>
  BackHandler.addEventListener('hardwareBackPress', listener).remove;
