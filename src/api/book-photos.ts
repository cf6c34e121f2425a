import { orSync } from './or-sync';
import { get, path, post, remove } from './request';
import { uploadIdempotent, uploadJsonInBackground, uploadTimeoutMs } from './uploads';
import {
  type CoverSample,
  type CoverSampleSource,
  type CoverUpload,
  type PageEvidenceJob,
  type Quad,
  type SetPhotoJob,
} from './wire/scanning';

/** Sent with the family's own cover, to report that the one that everybody sees is wrong. */
interface WrongCoverReport {
  note?: string | null;
}

/** The family's own cover. */
export const uploadCover = (
  bookId: string,
  image: string,
  quad?: Quad | null,
  report?: WrongCoverReport | null,
) =>
  orSync(
    uploadJsonInBackground<CoverUpload>(
      path`/books/${bookId}/cover`,
      {
        image_base64: image,
        ...(quad && { quad }),
        ...(report && { report_wrong: true, note: report.note || null }),
      },
      uploadTimeoutMs([image], 30_000),
    ),
  );

export const clearFamilyCover = (bookId: string) => orSync(remove(path`/books/${bookId}/cover`));

export const uploadFamilySetCover = (setId: string, image: string, quad?: Quad | null) =>
  orSync(
    uploadJsonInBackground<CoverUpload>(
      path`/family-sets/${setId}/cover`,
      { image_base64: image, ...(quad && { quad }) },
      uploadTimeoutMs([image], 30_000),
    ),
  );

export const clearFamilySetCover = (setId: string) =>
  orSync(remove(path`/family-sets/${setId}/cover`));

/** Photos of a set that the family has made itself. The service looks for it in the catalogue. */
export const submitSetPhotos = (setId: string, images: string[]) =>
  uploadIdempotent<{ id: string }>(
    path`/family-sets/${setId}/photos`,
    { images_base64: images },
    uploadTimeoutMs(images),
  );

export const fetchSetPhotoJob = (jobId: string) =>
  get<SetPhotoJob>(path`/family-sets/photos/${jobId}`, 20_000);

/**
 * Sends a photo by which the family has recognised a book. If the book has no cover, the photo may
 * become its cover.
 */
export const saveCoverSample = (bookId: string, image: string, source: CoverSampleSource) =>
  post<CoverSample>(
    path`/books/${bookId}/cover-sample`,
    { image_base64: image, source },
    uploadTimeoutMs([image]),
  );

export const deleteCoverSample = (sampleId: string) =>
  remove(path`/books/cover-samples/${sampleId}`, 15_000);

export const attachCoverJobPhoto = (bookId: string, jobId: string) =>
  post<{ saved?: boolean; cover_url?: string | null }>(
    path`/books/${bookId}/cover-job-photo`,
    { job_id: jobId },
    30_000,
  );

/**
 * Nothing waits for the photo of a place. So it gets ten minutes even if nothing seems to move:
 * some systems take a whole photo at once, and a thin connection may need minutes for it.
 */
export const uploadLocationPhoto = (locationId: string, image: string) =>
  post(path`/locations/${locationId}/photo`, { image_base64: image }, 600_000);

/**
 * Photographed pages, which give a book its name or a better evaluation. With a `purpose`, they
 * show the list of a set's volumes, or its box.
 */
export const startPageEvidence = (
  bookId: string,
  images: string[],
  purpose?: string | null,
  quads?: (Quad | null)[],
) =>
  uploadIdempotent<PageEvidenceJob>(
    path`/books/${bookId}/page-evidence`,
    {
      images_base64: images,
      ...(purpose && { purpose }),
      ...(quads?.some(Boolean) && { quads }),
    },
    uploadTimeoutMs(images),
  );

export const fetchPageEvidence = (jobId: string) =>
  get<PageEvidenceJob>(path`/books/page-evidence/${jobId}`, 20_000);

const pageEvidence = (bookId: string) =>
  get<{ items?: PageEvidenceJob[]; eligible?: boolean } | null>(
    path`/books/${bookId}/page-evidence`,
    20_000,
  );

export const listPageEvidence = async (bookId: string): Promise<PageEvidenceJob[]> =>
  (await pageEvidence(bookId))?.items ?? [];

export const pageEvidenceEligible = async (bookId: string): Promise<boolean> =>
  Boolean((await pageEvidence(bookId))?.eligible);
