export { CameraView, useCameraPermissions } from 'expo-camera';
export type { BarcodeScanningResult, BarcodeType } from 'expo-camera';

/** Whether a running camera can be told to look for other codes. */
export const SCANNER_CAN_CHANGE = true;
