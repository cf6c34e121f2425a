import { localDate } from '@/lib/day';
import { currentSigner, type Signer } from '@/store/signer';
import { bookIdNow } from '@/sync';

import { jobStore, storedRecords } from './job-store';
import { onBooksRenamed } from './renamed-books';

/** Whether a scan is to log a reading (`checkin`). That has to wait until the book is known. */
export interface CheckinIntent {
  intent?: 'checkin';
  childId?: string | null;
  scanAt?: number;
}

/**
 * A promised reading: a scan was to log it, but the book had no name yet. It is logged once the
 * name is known.
 */
export interface OwedReading {
  bookId: string;
  childId: string | null;
  scanAt: number;
  /** The person who scanned the book, if known. */
  signer?: Signer;
}

const isSame = (one: OwedReading, other: OwedReading) =>
  one.bookId === other.bookId &&
  localDate(new Date(one.scanAt)) === localDate(new Date(other.scanAt));

/** A book that was scanned twice on one day was read once. */
const withoutTwins = (readings: OwedReading[]) =>
  readings.filter((one, at) => readings.findIndex((other) => isSame(one, other)) === at);

export const owedReadings = jobStore<OwedReading>({
  key: 'owed_readings',
  read: (stored) =>
    storedRecords(stored).flatMap(({ bookId, childId, scanAt, signer }) =>
      typeof bookId === 'string' && typeof scanAt === 'number'
        ? {
            bookId,
            childId: typeof childId === 'string' ? childId : null,
            scanAt,
            signer: signer as Signer | undefined,
          }
        : [],
    ),
  isLoss: () => true,
});

/**
 * Remembers a promised reading. It is kept even if the phone drops the draft that asks about the
 * book, or stops waiting for the book's name.
 */
export async function oweReading(
  bookId: string,
  { intent, childId = null, scanAt = Date.now() }: CheckinIntent,
): Promise<void> {
  if (intent !== 'checkin') return;
  const addSigned = async () => {
    const signer = await currentSigner();
    const signed = { childId, scanAt, signer: signer.userId ? signer : undefined };
    return (all: readonly OwedReading[]) => {
      // A sync may have given the book another id since the scan.
      const reading = { bookId: bookIdNow(bookId), ...signed };
      return all.some((other) => isSame(other, reading)) ? all : [...all, reading];
    };
  };
  await owedReadings.change(addSigned());
}

const follow = (idNow: (bookId: string) => string) =>
  owedReadings.change((all) =>
    all.some(({ bookId }) => idNow(bookId) !== bookId)
      ? withoutTwins(all.map((one) => ({ ...one, bookId: idNow(one.bookId) })))
      : all,
  );

/** The scanned book `from` turns out to be `to`, which gets the promised readings. */
export const moveOwedReadings = (from: string, to: string): Promise<void> =>
  follow((bookId) => (bookId === from ? to : bookId));

onBooksRenamed(follow);
