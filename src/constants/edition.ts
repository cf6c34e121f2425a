import { HAS_DEV_PAGES } from './dev-pages';

export type Region = 'cn' | 'global';

/** Every setting but cn is the global edition; a build without any setting is the Chinese one. */
export const regionOf = (setting: string): Region =>
  setting.trim().toLowerCase() === 'cn' ? 'cn' : 'global';

/** Browser tests open either edition in one build, which takes a minute to make. */
const asked = HAS_DEV_PAGES ? (globalThis as { EDITION?: Region }).EDITION : undefined;

export const REGION = asked ?? regionOf(process.env.EXPO_PUBLIC_REGION ?? 'cn');
export const isCN = REGION === 'cn';

/** The Chinese edition shows where it is registered; null shows nothing. */
export const APP_FILING_NO: string | null =
  (isCN && process.env.EXPO_PUBLIC_APP_FILING_NO?.trim()) || null;

/** The app's number in the phone's store: ten digits, one for each edition. */
export const APP_STORE_ID = process.env.EXPO_PUBLIC_APP_STORE_ID ?? '0000000000';
