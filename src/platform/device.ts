import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import { modelName, osVersion } from 'expo-device';

export const appVersion = nativeApplicationVersion ?? '';
/** Grows with every release. */
export const buildNumber = Number(nativeBuildVersion) || 0;
export const deviceModel = modelName ?? '';
export const systemVersion = osVersion ?? '';
