import { currentScopeEpoch, ScopeLeft } from '@/lib/scope';
import { sha256 } from '@/platform/random';

import { ApiError } from './errors';
import { orSync } from './or-sync';
import { get, path, post } from './request';
import { uploadIdempotent, uploadTimeoutMs } from './uploads';
import { type BookCandidate } from './wire/books';
import {
  type AdoptAnswer,
  type AdoptRequest,
  type CoverJob,
  type CoverMatch,
  type LookupAnswer,
  type LookupProposal,
  type NamedAnswer,
  type PrintedSuggestions,
  type PublicationInfo,
  type QueuedAnswer,
  type ScanAnswer,
} from './wire/scanning';

export type * from './wire/scanning';

/** Puts the book behind a barcode on the shelf. */
export const scanIsbn = (isbn: string) => post<ScanAnswer>('/books/scan', { isbn }, 30_000);

/** Finds the book behind a barcode without putting it on the shelf. */
export const lookupBook = (isbn: string) => post<LookupAnswer>('/books/lookup', { isbn }, 30_000);

interface CoverMatchOptions {
  /** Only the volumes of this set. */
  parentId?: string | null;
  title?: string | null;
  isbn?: string | null;
  scope?: 'shelf';
}

/** The hashes of covers that the service has just compared. It still has these pictures. */
const compared = new Set<string>();

/** Finds books by a cover, or by a title alone. */
export async function matchCover(
  image: string | null,
  { parentId = null, title = null, isbn = null, scope }: CoverMatchOptions = {},
): Promise<CoverMatch> {
  const match = await post<CoverMatch>(
    '/books/cover-match',
    {
      image_base64: image,
      parent_id: parentId,
      title,
      isbn,
      claim_volumes: isbn ? true : undefined,
      scope,
    },
    uploadTimeoutMs([image], 30_000),
  );
  if (image) compared.add(await sha256(image));
  return match;
}

interface IdentifyCoverOptions {
  hints?: { title?: string | null; author?: string | null } | null;
  forBookId?: string | null;
  /** For a lookup. The result then has the title and author on the cover, as `identified`. */
  proposeOnly?: boolean;
  isbn?: string | null;
  /** Somebody has said that the photo doesn't show this book. */
  notThisId?: string | null;
}

const RESENDS_MS = [3000, 15_000];
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Has a cover identified. If the service still has the picture, its hash is enough: after a
 * comparison that found no book, and when only the answer was lost.
 */
export async function startIdentifyCover(
  image: string,
  { hints, forBookId, proposeOnly = false, isbn, notThisId }: IdentifyCoverOptions = {},
): Promise<CoverJob> {
  const to = '/books/identify-cover';
  const epoch = currentScopeEpoch();
  const fields = {
    hint_title: hints?.title ?? null,
    hint_author: hints?.author ?? null,
    for_book_id: forBookId ?? null,
    propose_only: proposeOnly,
    isbn: isbn ?? null,
    ...(notThisId && { not_book_id: notThisId }),
  };
  const image_sha = await sha256(image);
  const again = { image_base64: '', image_sha, ...fields };
  if (compared.delete(image_sha)) {
    const job = await post<CoverJob>(to, again, 15_000).catch(() => undefined);
    if (job) return job;
    if (epoch !== currentScopeEpoch()) throw new ScopeLeft();
  }
  try {
    const body = { image_base64: image, ...fields };
    return await uploadIdempotent<CoverJob>(to, body, uploadTimeoutMs([image]));
  } catch (error) {
    if (!(error instanceof ApiError) || error.status !== 0) throw error;
    for (const ms of RESENDS_MS) {
      await pause(ms);
      if (epoch !== currentScopeEpoch()) throw error;
      const job = await post<CoverJob>(to, again, 15_000).catch(() => undefined);
      if (job !== undefined) return job;
    }
    throw error;
  }
}

export const fetchCoverJob = (jobId: string) =>
  get<CoverJob>(path`/books/cover-jobs/${jobId}`, 20_000);

/** Puts a known book on the shelf; `scannedIsbn` is the barcode on the family's copy. */
export const addToShelf = (bookId: string, { scannedIsbn }: { scannedIsbn?: string | null } = {}) =>
  post<{ first_time?: boolean }>(
    path`/books/${bookId}/shelf`,
    scannedIsbn ? { scanned_isbn: scannedIsbn } : undefined,
    20_000,
  );

/** Takes a found or typed book into the catalogue. */
export const adoptBook = (book: AdoptRequest) =>
  orSync(post<AdoptAnswer>('/books/adopt', book, 30_000));

/**
 * Other books that a barcode may mean: `rest` are filed under its number or have it printed on
 * them, and `others` are books on which other families have found it.
 */
export async function printedSuggestions(
  isbn: string,
  notThisId: string,
): Promise<{ rest: BookCandidate[]; others: BookCandidate[] }> {
  const [number, other] = [isbn, notThisId].map(encodeURIComponent);
  const answer = await get<PrintedSuggestions | null>(
    `/books/printed-suggestions?isbn=${number}&not_this=${other}`,
    8000,
  );
  return { rest: answer?.candidates ?? [], others: answer?.items ?? [] };
}

export interface BookNaming {
  title: string;
  author: string | null;
  publisher: string | null;
  pubInfo?: PublicationInfo | null;
}

/** Names a scanned book that the service did not know. */
export const nameScannedBook = (
  bookId: string,
  { title, author, publisher, pubInfo }: BookNaming,
) =>
  orSync(
    post<NamedAnswer | null>(
      path`/books/${bookId}/name-scanned`,
      {
        title,
        author,
        publisher,
        pages: pubInfo?.pages ?? null,
        price: pubInfo?.price ?? null,
        pubdate: pubInfo?.pubdate ?? null,
        producer: pubInfo?.producer ?? null,
        translator: pubInfo?.translator ?? null,
      },
      20_000,
    ),
  );

export const nameScannedAsEdition = (bookId: string, editionOf: string) =>
  post(path`/books/${bookId}/name-scanned`, { edition_of: editionOf }, 20_000);

export const claimScannedVolume = (bookId: string, volumeId: string) =>
  post<QueuedAnswer>(path`/books/${bookId}/claim-volume`, { volume_id: volumeId }, 20_000);

/** Puts the known book `into` in the place of a placeholder that turned out to be this book. */
export const retirePlaceholderInto = (bookId: string, into: string) =>
  post(path`/books/${bookId}/retire-into`, { into }, 8000);

export const lookupLater = (bookId: string) =>
  post<QueuedAnswer>(path`/books/${bookId}/lookup-later`, undefined, 20_000);

export const fetchLookupProposal = (bookId: string) =>
  get<{ proposal: LookupProposal | null }>(path`/books/${bookId}/lookup-proposal`, 15_000);

export const rejectLookupProposal = (bookId: string) =>
  post(path`/books/${bookId}/lookup-proposal/reject`, undefined, 15_000);
