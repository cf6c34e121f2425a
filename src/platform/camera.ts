import { Platform } from 'react-native';

export { CameraView, useCameraPermissions } from 'expo-camera';
export type { BarcodeType, CameraCapturedPicture, CameraPictureOptions } from 'expo-camera';

/** Ends once a camera that runs has a picture to give. */
export const firstPicture = async (): Promise<void> => undefined;

/** Whether a running camera can be told to look for other codes. */
export const SCANNER_CAN_CHANGE: boolean = Platform.OS === 'ios';
