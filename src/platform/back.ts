import { BackHandler } from 'react-native';

/** The phone's back button, for the newest listener that wants it: true means that it was used. */
export const onBack = (listener: () => boolean): (() => void) =>
  BackHandler.addEventListener('hardwareBackPress', listener).remove;
