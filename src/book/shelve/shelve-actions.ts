import { scopeGuard } from '@/lib/scope';
import { SET_NONE } from '@/lib/shelf-fold';
import { followSet } from '@/shelf/asks/follow-set';
import { loadSetAsk } from '@/shelf/asks/set-ask';
import { forgetSetRefs } from '@/shelf/asks/set-refs';
import { noteChildShelfAdds } from '@/shelf/batches/outgoing';
import { type Book } from '@/store/books';
import { bringHome, shelveSetVolumes } from '@/store/set-shelving';
import { listSetShelfState } from '@/store/sets';
import { isOnShelf } from '@/store/shelf';
import { bookIdNow, sync } from '@/sync';

import { type BookPage, type LivePage } from '../page/book-page';
import { bookReceipt } from '../page/receipt';

/** After this time, the page has scrolled to its top. */
const AFTER_SCROLL_MS = 320;

/** Scrolls up and flashes the row with the book's place. If none is noted, the row asks for one. */
function showPlace(page: LivePage): void {
  if (!page.access.perms.inventory) return;
  page.scrollTo(0);
  setTimeout(() => page.isOpen() && page.flashPlace(), AFTER_SCROLL_MS);
}

async function tellAdded(bookIds: string[]): Promise<void> {
  forgetSetRefs();
  await noteChildShelfAdds(bookIds).catch(() => undefined);
  void sync();
}

/**
 * Puts the book on the shelf. For a set, it first asks which volumes the family has; for a book
 * that may belong to a set, whether to file it in that set.
 */
export async function addToShelf(page: LivePage): Promise<void> {
  const { id, book, away, access, sheets, t } = page;
  if (book.kind === 'set' && page.allVolumes.length > 0) {
    sheets.open('shelveSet', { preselectRest: false });
    return;
  }
  const guard = scopeGuard();
  const mayAsk = book.kind !== 'set' && !access.isChild && !away;
  const set = mayAsk ? await guard(loadSetAsk(book)) : null;
  // If the user has left the page, the book goes on the shelf without the question.
  if (set && (await guard(page.isFree()))) {
    const then = async () => {
      if (await isOnShelf(id)) showPlace(page);
    };
    const request = { target: set.setId, set, borrowable: false };
    sheets.open('shelfAsk', {
      request,
      then: (outcome) => outcome === 'shelved' && page.run(then),
    });
    return;
  }
  const idNow = bookIdNow(id);
  await bringHome(idNow);
  bookReceipt(page, away ? t.restoredToast : t.addedToShelf);
  showPlace(page);
  if (!access.isChild) void followSet(idNow);
  await tellAdded([idNow]);
}

/** Asks in which set the family wants to file the book. */
export async function askForSet(page: LivePage): Promise<void> {
  const { id, book, shelfSetId, sheets, t } = page;
  const set = await loadSetAsk(book, { all: true });
  if (!page.isOpen()) return;
  if (!set) throw new Error(t.errors.offline);
  if (!(await page.isFree())) return;
  const home = set.home ? set.setId : null;
  const currentSetId = shelfSetId === SET_NONE ? null : (shelfSetId ?? home);
  sheets.open('shelfAsk', {
    request: { target: id, set, borrowable: false, assign: true, currentSetId },
  });
}

export async function shelveVolumes(
  page: BookPage,
  volumeIds: string[],
  whole: boolean,
): Promise<void> {
  const { id, away, t } = page;
  await shelveSetVolumes(id, volumeIds, whole);
  const added = away ? t.restoredToast : t.addedToShelf;
  bookReceipt(page, whole ? added : t.setShelf.added(volumeIds.length));
  await tellAdded(whole ? [id] : volumeIds);
}

/**
 * Puts the whole set on the shelf. If some volumes were taken off before, the user first says which
 * of them come back.
 */
export async function shelveAllVolumes(page: LivePage): Promise<void> {
  const volumes = await listSetShelfState(page.id);
  if (volumes.some(({ state }) => state === 'away' || state === 'removed')) {
    if (await page.isFree()) page.sheets.open('shelveSet', { preselectRest: true });
    return;
  }
  const missing = volumes.filter(({ state }) => state !== 'live');
  await shelveVolumes(
    page,
    missing.map(({ book }) => book.id),
    true,
  );
}

export async function shelveVolume(page: BookPage, volume: Book): Promise<void> {
  const { id, book, t } = page;
  await shelveSetVolumes(id, [volume.id], false);
  bookReceipt(page, t.setVolumeAddedToast, {
    title: volume.title,
    extra: t.common.bookTitle(book.title),
    route: `/book/${volume.id}`,
  });
  await tellAdded([volume.id]);
}
