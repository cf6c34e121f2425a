import { orSync } from './or-sync';
import { get, path, post } from './request';
import { uploadTimeoutMs } from './uploads';
import {
  type ConfirmedVolumes,
  type IsbnToVolumeCheck,
  type IsbnToVolumeRequest,
  type SetChange,
  type SetHint,
  type SetIsbnCheck,
  type SetIsbnRequest,
  type SplitProposal,
  type VolumeName,
  type VolumeReport,
  type VolumeReportKind,
} from './wire/sets';

export type * from './wire/sets';

/** For a barcode that is filed under one book, but may belong to its whole set. */
export const setIsbnCheck = (bookId: string) =>
  post<SetIsbnCheck>(path`/books/${bookId}/set-isbn/check`, {}, 20_000);

export const setIsbnConfirm = (bookId: string, body: SetIsbnRequest) =>
  orSync(post<SetChange>(path`/books/${bookId}/set-isbn/confirm`, body, 60_000));

/** For a barcode that is filed under a whole set, but may belong to one of its volumes. */
export const isbnToVolumeCheck = (bookId: string) =>
  post<IsbnToVolumeCheck>(path`/books/${bookId}/isbn-to-volume/check`, {}, 20_000);

export const isbnToVolumeConfirm = (bookId: string, body: IsbnToVolumeRequest) =>
  orSync(post<SetChange>(path`/books/${bookId}/isbn-to-volume/confirm`, body, 60_000));

export const fetchSetHint = (bookId: string) =>
  get<SetHint>(path`/books/${bookId}/set-hint`, 15_000);

export const voteNotSet = (bookId: string) =>
  post<SetHint>(path`/books/${bookId}/not-a-set`, {}, 15_000);

/** Asks which volumes a set still lacks: all of them, if the set is filed as one book. */
export const splitBook = (bookId: string) =>
  post<SplitProposal>(path`/books/${bookId}/split`, {}, 120_000);

export const confirmVolumes = (
  bookId: string,
  volumes: VolumeName[],
  source: 'photo' | 'ai' | 'manual',
  jobId: string | null = null,
) =>
  orSync(
    post<ConfirmedVolumes>(
      path`/books/${bookId}/volumes/confirm`,
      { volumes, source, job_id: jobId },
      60_000,
    ),
  );

export const reportVolumes = (
  bookId: string,
  kind: VolumeReportKind,
  note: string | null,
  images: string[] = [],
) =>
  post<VolumeReport>(
    path`/books/${bookId}/volume-report`,
    { kind, note, images_base64: images },
    images.length > 0 ? uploadTimeoutMs(images) : 20_000,
  );

export const fetchVolumeReport = (reportId: string) =>
  get<VolumeReport>(path`/books/volume-report/${reportId}`, 20_000);

export async function fetchPendingVolumeReport(bookId: string): Promise<VolumeReport | null> {
  const answer = await get<{ report?: VolumeReport | null } | null>(
    path`/books/${bookId}/volume-report`,
    15_000,
  );
  return answer?.report ?? null;
}
