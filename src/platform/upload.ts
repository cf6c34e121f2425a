import { File, Paths, UploadTask, UploadType } from 'expo-file-system';

import { type StartUpload } from './upload-types';

export type * from './upload-types';

export const startUpload: StartUpload | null = (url, cachePath, { headers, onProgress }) => {
  const task = new UploadTask(new File(Paths.cache, cachePath), url, {
    httpMethod: 'POST',
    uploadType: UploadType.BINARY_CONTENT,
    sessionType: 'background',
    headers,
    onProgress,
  });
  let cancelled = false;
  const done = task.uploadAsync().catch((error) => {
    if (cancelled) return null;
    throw error;
  });
  return {
    done: done.finally(() => task.release()),
    cancel: () => {
      cancelled = true;
      task.cancel();
    },
  };
};
