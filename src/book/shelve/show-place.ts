import { type LivePage } from '../page/book-page';

/** By then the page has scrolled to its top. */
const AFTER_SCROLL_MS = 320;

/** Draws the eye to where the book stands, or should be noted to stand. */
export function showPlace(page: LivePage): void {
  if (!page.access.perms.inventory) return;
  page.scrollTo(0);
  setTimeout(() => page.isOpen() && page.flashPlace(), AFTER_SCROLL_MS);
}
