import Constants from 'expo-constants';
import { modelName, osName, osVersion } from 'expo-device';

export const appVersion = Constants.expoConfig?.version ?? '';
export const buildNumber = 0;
export const deviceModel = modelName ?? osName ?? '';
export const systemVersion = osVersion ?? '';
