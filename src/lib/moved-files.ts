import { cacheUri } from '@/platform/files';

/**
 * Corrects the addresses of photos in a stored text. On iOS, each update of the app moves its files
 * to another folder.
 */
export const withFilesNow = (text: string): string =>
  text.replace(/file:[^"]*?\/Library\/Caches\//g, cacheUri);
