import { Platform } from 'react-native';

export { CameraView, useCameraPermissions } from 'expo-camera';
export type { BarcodeType, CameraCapturedPicture, CameraPictureOptions } from 'expo-camera';

/** Resolves once the running camera has its first picture; only browsers need to wait for it. */
export const firstPicture = async (): Promise<void> => undefined;

/** Whether a running camera can change which kinds of codes it looks for. */
export const SCANNER_CAN_CHANGE: boolean = Platform.OS === 'ios';
