import { type LivePage } from '../page/book-page';

/** After this time, the page has scrolled to its top. */
const AFTER_SCROLL_MS = 320;

/** Scrolls up and flashes the row with the book's place. If none is noted, the row asks for one. */
export function showPlace(page: LivePage): void {
  if (!page.access.perms.inventory) return;
  page.scrollTo(0);
  setTimeout(() => page.isOpen() && page.flashPlace(), AFTER_SCROLL_MS);
}
