import { BackHandler } from 'react-native';

/** The phone's back button, for the newest listener that wants it: true means that it was used. */
export const onBack = (listener: () => boolean): (() => void) =>
  BackHandler.addEventListener('hardwareBackPress', listener).remove;

/** Before another page takes the place of this one; only a browser has something to put in order. */
export const clearWayBack = (): Promise<void> => Promise.resolve();

/** Takes pages away below the one in front. */
export const restack = async (change: () => void): Promise<void> => change();
