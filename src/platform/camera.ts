import { Platform } from 'react-native';

export { CameraView, useCameraPermissions } from 'expo-camera';
export type { BarcodeType, CameraCapturedPicture, CameraPictureOptions } from 'expo-camera';

/** Resolves once the running camera has its first picture; only browsers need to wait for it. */
export const firstPicture = async (): Promise<void> => undefined;

/** Phones turn the camera off by themselves. */
export const turnOff = (): void => {};

/** Counts how often the camera had to start anew. Only browsers don't do so by themselves. */
export const useCameraRestarts = (): number => 0;

/** Whether a running camera can change which kinds of codes it looks for. */
export const SCANNER_CAN_CHANGE: boolean = Platform.OS === 'ios';
