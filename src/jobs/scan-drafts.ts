import { type PublicationInfo } from '@/api/scanning';
import { INBOX_LIFE_MS, INBOX_MOST } from '@/capsule';
import { isUnidentified } from '@/lib/book-title';
import { localDateTime } from '@/lib/day';
import { currentScopeEpoch, scopeGuard } from '@/lib/scope';
import { getBook } from '@/store/books';
import { type ShelfRow, shelfRowsOf } from '@/store/shelf-undo';
import { scanDraftSlots } from '@/sync';

import { type IsbnCandidate } from './isbn-candidates';
import { jobStore, storedRecords } from './job-store';
import { latestBook } from './latest-book';
import { onSynced } from './on-synced';
import { type CheckinIntent, oweReading } from './owed-readings';

const MOST_SEEN = 20;
const SEEN_LIFE_MS = 24 * 60 * 60 * 1000;

/** What the scanner does with a book: `read` looks it up, and `checkin` logs a reading. */
export type ScanMode = 'read' | 'checkin' | 'inventory';

/** The user said that the book found for a barcode is not the one in hand. */
export interface NotThisBook {
  bookId: string;
  isbn: string;
  mode: ScanMode;
  /** The pick draft that the right book answers, if there is one. */
  draftId: string | null;
}

export type DraftRejection = 'dropped' | 'ai-rejected' | 'requeued' | 'quota';

interface DraftFields extends CheckinIntent {
  id: string;
  at: number;
  title: string | null;
  author: string | null;
  publisher: string | null;
  coverUrl: string | null;
  /** The picture that the user took of the cover. */
  photoUri: string | null;
  isbn: string | null;
  /** The user has said no. The draft stays in the inbox, with what came of that, until it expires. */
  rejected?: { outcome: DraftRejection; at: number };
}

/** A book that was recognised by its cover, to be put on the shelf. */
export interface ShelfDraft extends DraftFields {
  kind: 'shelf';
  bookId: string;
  /** The cover job whose photo may become the book's cover. */
  jobId?: string;
  placeholderId?: string;
  claimsVolume?: true;
  setTitle?: string | null;
}

/** A title for the unidentified book `bookId`. */
export interface NameDraft extends DraftFields {
  kind: 'name';
  bookId: string;
  /** Where the title is from: photographed pages, or the service's search; absent: from a cover. */
  source?: 'pages' | 'ai-lookup';
  jobId?: string;
  pubInfo?: PublicationInfo;
  /** The photo was taken to shelve a book, not to name one that was scanned before. */
  isToShelve?: boolean;
}

/** A book looked up by a photo, to read about it. */
export interface LookupDraft extends DraftFields {
  kind: 'lookup';
  /** The id of the cover job or of the photo, not of a book. */
  bookId: string;
  scanIsbn?: string | null;
  sharedBookId?: string | null;
  extracted?: string | null;
  /** Found by comparing covers, without a job. */
  viaMatch?: true;
  notThis?: NotThisBook;
}

/** One barcode, several books: which one is in hand? */
export interface PickDraft extends DraftFields {
  kind: 'pick';
  /** Until the user answers, all that the scan has written stands under this book. */
  bookId: string;
  pick: {
    /** False when the scan has written nothing yet. */
    written: boolean;
    logIds: string[];
    notedIds?: string[];
    shelfWasNew: boolean;
    /**
     * Where the scan's batch is put. After a spot, the list also names its photo and its bookcase:
     * the book goes to the first place that still exists.
     */
    places?: string[];
  };
}

/** A scanned book that waits for the user's decision. */
export type ScanDraft = ShelfDraft | NameDraft | LookupDraft | PickDraft;

type New<Draft> = Draft extends ScanDraft ? Omit<Draft, 'id' | 'at' | 'rejected'> : never;
export type NewScanDraft = New<ScanDraft>;

/** Whether the draft still needs an answer. Others, such as mere look-ups, are kept for a shorter time. */
const waits = ({ kind, intent, rejected }: ScanDraft) =>
  !rejected && (kind !== 'lookup' || intent === 'checkin');

function isLive(draft: ScanDraft): boolean {
  const since = draft.rejected?.at ?? draft.at;
  return since > Date.now() - (waits(draft) ? INBOX_LIFE_MS : SEEN_LIFE_MS);
}

function newest(drafts: ScanDraft[]): ScanDraft[] {
  let waiting = INBOX_MOST;
  let seen = MOST_SEEN;
  return drafts.filter((draft) => (waits(draft) ? waiting-- : seen--) > 0);
}

/** Whether the draft is all that is left of a scan: nothing is written until the user answers. */
const isOnlyAsked = (draft: ScanDraft) =>
  draft.kind === 'pick' ? !draft.pick.written : draft.kind === 'shelf' && !draft.placeholderId;

const store = jobStore<ScanDraft>({
  key: 'scan_drafts',
  read: (stored) => (storedRecords(stored) as unknown as ScanDraft[]).filter(isLive),
  isLoss: (draft) => !draft.rejected && isLive(draft) && isOnlyAsked(draft),
});

const change = (update: (drafts: ScanDraft[]) => ScanDraft[]) =>
  store.change((drafts) => newest(update(drafts.filter(isLive))));

/**
 * Look-ups with the same key have found the same book: the newer one replaces the older, whatever
 * photo it came from.
 */
function lookupKey(draft: NewScanDraft): string | null {
  if (draft.kind !== 'lookup' || !draft.sharedBookId) return null;
  const { sharedBookId, notThis, isbn } = draft;
  return [sharedBookId, notThis?.isbn ?? isbn ?? '', notThis?.bookId ?? ''].join('|');
}

/** The scanned book that waits for its name, if the question is about one. */
function namelessBookOf(draft: NewScanDraft): string | undefined {
  if (draft.kind === 'name') return draft.bookId;
  return draft.kind === 'shelf' ? draft.placeholderId : undefined;
}

/**
 * What tells one copy in the user's hand from another: the scanned book that a photo was taken of,
 * or else the photo. Two photos count as two books, however alike they look.
 */
const inHand = (draft: ScanDraft) =>
  draft.kind === 'shelf' ? (draft.placeholderId ?? draft.photoUri) : null;

const isSameQuestion = (one: ScanDraft, other: ScanDraft) =>
  one.kind === other.kind && one.bookId === other.bookId && inHand(one) === inHand(other);

/** Adds a draft in place of an earlier one about the same book. */
function withDraft(drafts: ScanDraft[], draft: ScanDraft): ScanDraft[] {
  const key = lookupKey(draft);
  const isReplaced = (other: ScanDraft) =>
    isSameQuestion(other, draft) || (key !== null && lookupKey(other) === key);
  return [draft, ...drafts.filter((other) => !isReplaced(other))];
}

/** Stores the drafts all at once, the last one as the newest. Returns their ids. */
export async function addScanDrafts(added: NewScanDraft[]): Promise<string[]> {
  const at = Date.now();
  const drafts = added.map((draft): ScanDraft => {
    const id = `${at.toString(36)}-${Math.random().toString(36).slice(2, 7).padEnd(5, '0')}`;
    return { ...draft, id, at };
  });
  await change((all) => drafts.reduce(withDraft, all));
  for (const draft of drafts) {
    const nameless = namelessBookOf(draft);
    if (nameless) await oweReading(nameless, draft);
  }
  return drafts.map(({ id }) => id);
}

export const addScanDraft = async (draft: NewScanDraft): Promise<string> =>
  (await addScanDrafts([draft]))[0]!;

/** What a scan wrote for the first of several books that carry its barcode. */
interface PickConflict {
  holderId: string;
  isbn: string | null;
  logIds: string[];
  notedIds?: string[];
  shelfWasNew: boolean;
  written?: boolean;
  places?: string[];
}

/** Asks which of the books was scanned; null when the family has changed meanwhile. */
export async function addPendingPickDraft(
  { holderId, isbn, logIds, notedIds, shelfWasNew, written = true, places }: PickConflict,
  { intent, childId = null, scanAt }: CheckinIntent = {},
): Promise<string | null> {
  const epoch = currentScopeEpoch();
  const book = await getBook(holderId).catch(() => null);
  if (epoch !== currentScopeEpoch()) return null;
  return addScanDraft({
    kind: 'pick',
    bookId: holderId,
    title: book?.title ?? isbn,
    author: book?.author ?? null,
    publisher: book?.publisher ?? null,
    coverUrl: book?.cover_url ?? null,
    photoUri: null,
    isbn,
    pick: { written, logIds, notedIds, shelfWasNew, places },
    ...(intent ? { intent, childId } : logIds.length > 0 && { intent: 'checkin' }),
    ...(scanAt !== undefined && { scanAt }),
  });
}

/** Asks which of the books was scanned, for a scan that has written nothing yet. */
export async function askWhichLater(
  isbn: string,
  [first]: IsbnCandidate[],
  places: string[],
  intent?: CheckinIntent,
): Promise<string | null> {
  if (!first) return null;
  const pick = { holderId: first.id, isbn, logIds: [], shelfWasNew: false, written: false, places };
  return addPendingPickDraft(pick, intent);
}

/** Calls the listener once the drafts are loaded, and after every change. */
export const subscribeScanDrafts = store.subscribe;

export async function listScanDrafts(): Promise<readonly ScanDraft[]> {
  await change((drafts) => drafts);
  return store.list();
}

export async function findScanDraft(id: string): Promise<ScanDraft | null> {
  const drafts = await store.list();
  return drafts.find((draft) => draft.id === id && isLive(draft)) ?? null;
}

export const removeScanDraft = (id: string): Promise<void> =>
  change((drafts) => drafts.filter((draft) => draft.id !== id));

export const setScanDraftRejected = (
  id: string,
  rejected: NonNullable<ScanDraft['rejected']>,
): Promise<void> =>
  change((drafts) => drafts.map((draft) => (draft.id === id ? { ...draft, rejected } : draft)));

export const dropScanDraftsForBook = (bookId: string): Promise<void> =>
  change((drafts) => drafts.filter((draft) => draft.bookId !== bookId));

/**
 * Once a barcode has its book, nobody needs the drafts of photos that were taken to find it. Those
 * that correct a wrong find stay.
 */
export const dropLookupDraftsForIsbn = (isbn: string): Promise<void> =>
  change((drafts) =>
    drafts.filter((draft) => draft.kind !== 'lookup' || draft.notThis || draft.isbn !== isbn),
  );

function renamed(draft: ScanDraft, from: string, to: string): ScanDraft {
  const next = { ...draft };
  if (next.bookId === from) next.bookId = to;
  if (next.kind === 'shelf' && next.placeholderId === from) next.placeholderId = to;
  if (next.kind === 'lookup') {
    if (next.sharedBookId === from) next.sharedBookId = to;
    if (next.notThis?.bookId === from) next.notThis = { ...next.notThis, bookId: to };
  }
  return next;
}

const namesBook = (draft: ScanDraft, bookId: string) =>
  draft.bookId === bookId ||
  (draft.kind === 'shelf' && draft.placeholderId === bookId) ||
  (draft.kind === 'lookup' && (draft.sharedBookId === bookId || draft.notThis?.bookId === bookId));

/** Updates the drafts when a book has got another id from the service. */
export async function rekeyScanDrafts(from: string, to: string): Promise<void> {
  if (!from || from === to) return;
  await change((drafts) => {
    if (!drafts.some((draft) => namesBook(draft, from))) return drafts;
    return drafts
      .map((draft) => (namesBook(draft, from) ? renamed(draft, from, to) : draft))
      .filter((draft, at, all) => all.findIndex((other) => isSameQuestion(other, draft)) === at);
  });
}

/** Whether the book has left the shelf since it was scanned or asked about, which may be long ago. */
export const hasLeftSince = ({ at }: { at: number }, row: ShelfRow | undefined): boolean =>
  Boolean(row?.away_at && row.away_at >= localDateTime(new Date(at)));

/**
 * Whether there is nothing left to ask: the book has got its name, perhaps on another phone, and
 * has come onto the shelf if it was meant to.
 */
async function isSettled(draft: ScanDraft): Promise<boolean> {
  const guard = scopeGuard();
  const nameless = draft.rejected ? undefined : namelessBookOf(draft);
  const book = nameless && (await guard(latestBook(nameless)));
  if (!book) return book === null;
  if (isUnidentified(book)) return false;
  if (draft.kind !== 'name' || !draft.isToShelve) return true;
  const row = (await guard(shelfRowsOf([book.id]))).get(book.id);
  return row?.deleted === 0 || hasLeftSince(draft, row);
}

async function dropSettled(): Promise<void> {
  const guard = scopeGuard();
  for (const draft of await store.list()) {
    if (await guard(isSettled(draft))) await removeScanDraft(draft.id);
  }
}

onSynced(() => void store.tick(dropSettled));

export const clearScanDrafts = (): Promise<void> => store.change(() => []);

scanDraftSlots.addPendingPickDraft.fill(addPendingPickDraft);
scanDraftSlots.dropScanDraftsForBook.fill(dropScanDraftsForBook);
scanDraftSlots.rekeyScanDrafts.fill(rekeyScanDrafts);
