import { cacheUri } from '@/platform/files';

/** A kept text with the addresses that its photos have now: on iOS an update of the app moves them. */
export const withFilesNow = (text: string): string =>
  text.replace(/file:[^"]*?\/Library\/Caches\//g, cacheUri);
