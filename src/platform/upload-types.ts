export interface UploadAnswer {
  status: number;
  body: string;
  headers: Record<string, string>;
}

interface Upload {
  /** Null when it was cancelled. */
  done: Promise<UploadAnswer | null>;
  cancel: () => void;
}

interface UploadOptions {
  headers: Record<string, string>;
  onProgress: () => void;
}

/** Posts a file of the cache folder, also while the app is in the background. */
export type StartUpload = (url: string, cachePath: string, options: UploadOptions) => Upload;
