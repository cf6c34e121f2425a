import { nativeApplicationVersion } from 'expo-application';
import { modelName, osName, osVersion } from 'expo-device';

export const appVersion = nativeApplicationVersion ?? '';
export const deviceModel = modelName ?? '';
export const systemVersion = osVersion ?? '';
export const systemName = [osName, osVersion].filter(Boolean).join(' ');
