import Constants from 'expo-constants';
import { modelName, osName } from 'expo-device';

export const appVersion = Constants.expoConfig?.version ?? '';
export const buildNumber = 0;

/** Safari on an iPad says that it runs on a Mac. But no Mac has a touch screen. */
const isIpad = modelName === 'Macintosh' && navigator.maxTouchPoints > 1;

/** Without its version, since most browsers always tell the same old one. */
export const system = isIpad ? 'iPadOS' : (osName ?? '');

/** In the place of an Android phone's model, Chrome only says "K". */
const model = modelName === 'K' ? null : modelName;
export const deviceModel = isIpad ? 'iPad' : (model ?? system);
