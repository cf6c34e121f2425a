import { type ChildShelfBatch, type HomeDecor, type ShelfBatch } from '@/api/wire/sync';
import { slot } from '@/lib/slot';

/** A book whose id has changed. */
export interface BookRemap {
  from: string;
  to: string;
}

/** A scanned book whose barcode stands for several books. The user is asked which one it is. */
export interface PendingPick {
  /** The book that it counts as until the user has answered. */
  holderId: string;
  isbn: string | null;
  /** The ids of the scanned book's readings. */
  logIds: string[];
  /** The ids of its notes, its words, and its picks for a plan. */
  notedIds: string[];
  /** Whether `holderId` has only come onto the shelf with this scan. */
  shelfWasNew: boolean;
}

/*
 * Through these slots, a sync reaches what other areas of the app keep. If one of them fails, the
 * pass still goes on.
 */

export const scanDraftSlots = {
  addPendingPickDraft: slot(async (_pick: PendingPick): Promise<unknown> => undefined),
  dropScanDraftsForBook: slot(async (_bookId: string): Promise<unknown> => undefined),
  rekeyScanDrafts: slot(async (_from: string, _to: string): Promise<unknown> => undefined),
};

/** What a child puts on the shelf from its own device. */
export const shelfBatchSlots = {
  pendingShelfBatches: slot(async (): Promise<ShelfBatch[]> => []),
  ackShelfBatches: slot(async (_sent: ShelfBatch[]): Promise<unknown> => undefined),
  rekeyShelfBatches: slot(async (_remaps: BookRemap[]): Promise<unknown> => undefined),
  adoptChildShelfBatches: slot(
    async (
      _batches: ChildShelfBatch[] | undefined,
      _options: { announce: boolean },
    ): Promise<unknown> => undefined,
  ),
};

export const homeDecorSlots = {
  decorVer: slot(async (): Promise<string | null | undefined> => null),
  /** Undefined leaves the decor as it is, null takes it away. */
  adoptHomeDecor: slot(async (_decor: HomeDecor | null | undefined): Promise<unknown> => undefined),
};
