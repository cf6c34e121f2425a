/*
 * Remembers the cover photo of a scanned barcode until its book gets a name. Records go through
 * one job store, keyed by ISBN; they count for 24 hours, and writing keeps the 20 newest live
 * ones.
 */
import { jobStore } from './job-store';

const LIFE_MS = 24 * 60 * 60 * 1000;
const MOST_KEPT = 20;

/** A photo of the cover of a scanned book that has no name yet. */
export interface NamingPhoto {
  /** The cover job whose photo the service holds. */
  jobId: string | null;
  /** The photo on this phone. */
  uri: string | null;
}

interface Remembered extends NamingPhoto {
  isbn: string;
  at: number;
}

const isLive = ({ at }: { at: number }) => Date.now() - at < LIFE_MS;

const store = jobStore<Remembered>({
  key: 'naming_photos',
  read: (stored) =>
    Object.entries((stored ?? {}) as Record<string, Partial<Remembered> | null>)
      .flatMap(([isbn, photo]) =>
        typeof photo?.at === 'number'
          ? { isbn, jobId: photo.jobId ?? null, uri: photo.uri ?? null, at: photo.at }
          : [],
      )
      .sort((a, b) => b.at - a.at),
  isLoss: () => false,
  write: (photos) =>
    Object.fromEntries(
      photos
        .filter(isLive)
        .slice(0, MOST_KEPT)
        .map(({ isbn, ...photo }) => [isbn, photo]),
    ),
});

export function rememberNamingPhoto(isbn: string, photo: Partial<NamingPhoto>): void {
  const { jobId = null, uri = null } = photo;
  if (!isbn || !(jobId || uri)) return;
  const remembered = { isbn, jobId, uri, at: Date.now() };
  // The newest record goes first, so the cut in `write` drops the oldest. Removing the former
  // record of this ISBN matters too: `write` turns ISBNs into object keys, where a later twin
  // would win.
  void store.change((photos) => [remembered, ...photos.filter((other) => other.isbn !== isbn)]);
}

export async function namingPhoto(isbn: string): Promise<NamingPhoto | null> {
  const photo = (await store.list()).find((one) => one.isbn === isbn);
  // `read` lets expired records through, so the age is checked here as well.
  return photo && isLive(photo) ? { jobId: photo.jobId, uri: photo.uri } : null;
}
