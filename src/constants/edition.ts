import { HAS_DEV_PAGES } from './dev-pages';

type Region = 'cn' | 'global';

/** Every setting but cn is the global edition; a build without any setting is the Chinese one. */
export const regionOf = (setting: string): Region =>
  setting.trim().toLowerCase() === 'cn' ? 'cn' : 'global';

/** Browser tests choose the edition of each page, so that one build is enough for both. */
const asked = HAS_DEV_PAGES ? (globalThis as { EDITION?: Region }).EDITION : undefined;

export const REGION = asked ?? regionOf(process.env.EXPO_PUBLIC_REGION ?? 'cn');
export const isCN = REGION === 'cn';

/** The registration number that the Chinese edition shows; null when there is none to show. */
export const APP_FILING_NO: string | null =
  (isCN && process.env.EXPO_PUBLIC_APP_FILING_NO?.trim()) || null;

/** The app's ten-digit number in the phone's store. Each edition has its own. */
export const APP_STORE_ID = process.env.EXPO_PUBLIC_APP_STORE_ID ?? '0000000000';
