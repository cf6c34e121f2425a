import { type StartUpload } from './upload-types';

export type * from './upload-types';

/**
 * Null: a browser can't finish an upload after the page is closed. The app uses ordinary requests
 * instead.
 */
export const startUpload: StartUpload | null = null;
