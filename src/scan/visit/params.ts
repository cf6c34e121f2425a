import { type AccessRecord, getMyAccess } from '@/api/access';
import { getCurrentChildId } from '@/api/current-child';
import { FAMILY_NAME, MY_FAMILIES } from '@/api/family-members';
import { type ScanMode } from '@/jobs/scan-drafts';
import { isUnidentified } from '@/lib/book-title';
import { parseDay, parseYmd } from '@/lib/day';
import { parseJson } from '@/lib/json';
import { getBook } from '@/store/books';
import { listChildren } from '@/store/children';
import { kvGet, kvSet } from '@/store/kv';
import { hasCovers } from '@/store/shelf';

import { isBookishCode } from '../codes/codes';
import { type Capture, type VisitAccess } from './state';

/** What the address of the page may say. */
export interface ScanParams {
  mode?: string;
  shoot?: string;
  purpose?: string;
  retire?: string;
  replaceDraft?: string;
  addTo?: string;
  date?: string;
  pick?: string;
  pickDraft?: string;
  notThis?: string;
  isbn?: string;
  hint?: string;
}

const LAST_MODE = 'scan_last_mode';
const LAST_MODE_AT = 'scan_last_mode_at';
const REMEMBERED_MS = 30 * 60_000;
const SWIPE_HINTS = 'scan_swipe_hint_n';
const MOST_SWIPE_HINTS = 3;

/** What a visit finds when it begins. */
export interface Opening {
  mode: ScanMode;
  capture: Capture;
  access: VisitAccess;
  children: Awaited<ReturnType<typeof listChildren>>;
  childId: string | null;
  /** The unidentified book that the page was opened for; null if the book has its title by now. */
  retire: string | null;
  /** True when the page only identifies the book in `retire` and then closes. */
  identifies: boolean;
  /** True when the page was opened only to photograph a place for books. */
  placeOnly: boolean;
  /** The day for which this visit logs readings; null for today. */
  backfill: Date | null;
  /** The barcode of the book on the first cover photo, if the page's address names it. */
  coverIsbn: string | null;
  /** The family's name, for users who have several families; otherwise null. */
  familyName: string | null;
  /** Whether there are covers at home that a photo can be compared with. */
  hasCovers: boolean;
  showsSwipeHint: boolean;
}

export const mayScanIn = (mode: ScanMode, { canLog, inventory, isChild }: VisitAccess): boolean =>
  ({ checkin: canLog && !isChild, read: true, inventory })[mode];

/** The modes that the user may scan in, in the order of the page's switch. */
export const offeredModes = (access: VisitAccess): ScanMode[] =>
  (['checkin', 'read', 'inventory'] as const).filter((mode) => mayScanIn(mode, access));

const toMode = (text: string | null | undefined): ScanMode =>
  text === 'checkin' || text === 'inventory' ? text : 'read';

/** The mode that was used last, if that was a short while ago; otherwise `read`. */
async function lastMode(): Promise<ScanMode> {
  const [mode, at] = await Promise.all([kvGet(LAST_MODE), kvGet(LAST_MODE_AT)]);
  return at && Date.now() - Number(at) <= REMEMBERED_MS ? toMode(mode) : 'read';
}

export async function rememberMode(mode: ScanMode): Promise<void> {
  await kvSet(LAST_MODE, mode);
  await kvSet(LAST_MODE_AT, String(Date.now()));
}

export const toVisitAccess = ({ canLog, perms, isChild }: AccessRecord): VisitAccess => ({
  canLog,
  inventory: perms.inventory,
  isChild,
});

async function familyToName(): Promise<string | null> {
  const [name, user, all] = await Promise.all(
    [FAMILY_NAME, 'user_id', MY_FAMILIES].map((key) => kvGet(key)),
  );
  const families = parseJson(all ?? null);
  return user && Array.isArray(families) && families.length > 1 ? name || null : null;
}

async function showSwipeHint(): Promise<boolean> {
  const shown = Number((await kvGet(SWIPE_HINTS)) ?? 0);
  if (!(shown < MOST_SWIPE_HINTS)) return false;
  await kvSet(SWIPE_HINTS, String(shown + 1));
  return true;
}

/** Null if the book has its title by now: a link or an old notice may still ask for one. */
async function stillUnidentified(bookId: string | undefined): Promise<string | null> {
  const book = bookId ? await getBook(bookId) : null;
  return book && isUnidentified(book) ? book.id : null;
}

const orElse =
  <T>(fallback: T) =>
  (failure: unknown): T => {
    console.warn('[scan]', failure);
    return fallback;
  };

export async function openingOf(params: ScanParams): Promise<Opening> {
  const { shoot, date } = params;
  const all: VisitAccess = { canLog: true, inventory: true, isChild: false };
  const [access, asked, retire, children, childId, familyName, showsSwipeHint] = await Promise.all([
    getMyAccess().then(toVisitAccess).catch(orElse(all)),
    params.mode ? toMode(params.mode) : lastMode().catch(orElse<ScanMode>('read')),
    stillUnidentified(params.retire).catch(orElse(null)),
    listChildren().catch(orElse([])),
    getCurrentChildId().catch(orElse(null)),
    familyToName().catch(orElse(null)),
    showSwipeHint().catch(orElse(false)),
  ]);
  const mode = mayScanIn(asked, access) ? asked : 'read';
  const placeOnly = shoot === 'location';
  const identifies = params.purpose === 'identify' && shoot === 'cover' && retire !== null;
  if (!placeOnly && params.purpose !== 'identify')
    await rememberMode(mode).catch(orElse(undefined));
  const looksUp = mode === 'read' && shoot === 'cover' && !params.notThis;
  return {
    mode,
    access,
    capture: shoot === 'cover' || shoot === 'location' ? shoot : 'barcode',
    retire,
    children,
    childId,
    identifies,
    placeOnly,
    backfill: parseYmd(date) ? parseDay(date) : null,
    coverIsbn: looksUp && isBookishCode(params.isbn ?? '') ? params.isbn! : null,
    familyName,
    hasCovers: await hasCovers().catch(orElse(true)),
    showsSwipeHint,
  };
}
