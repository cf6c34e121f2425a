import { type StartUpload } from './upload-types';

export type * from './upload-types';

/** A browser sends nothing for a page that is closed: uploads are plain requests. */
export const startUpload: StartUpload | null = null;
