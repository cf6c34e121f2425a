import { type ChildShelfBatch, type HomeDecor, type ShelfBatch } from '@/api/wire/sync';
import { slot } from '@/lib/slot';

/** A book that was known under an id of this phone only. */
export interface BookRemap {
  from: string;
  to: string;
}

/** A pending book whose barcode stands for several: the user is asked which one it is. */
export interface PendingPick {
  /** The book that it was taken for meanwhile. */
  holderId: string;
  isbn: string | null;
  /** What was read, and what was noted and planned, under it. */
  logIds: string[];
  notedIds: string[];
  /** It came onto the shelf with this scan. */
  shelfWasNew: boolean;
}

/* Where a sync reaches what other areas keep. All of them may fail without harm to the pass. */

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
