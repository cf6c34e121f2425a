import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import { modelName, osName, osVersion } from 'expo-device';

export const appVersion = nativeApplicationVersion ?? '';
/** Grows with every release. */
export const buildNumber = Number(nativeBuildVersion) || 0;
export const deviceModel = modelName ?? '';
/** The system with its version, such as "iOS 18.2". */
export const system = [osName, osVersion].filter(Boolean).join(' ');
