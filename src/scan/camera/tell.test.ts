/*
 * Follows the order of banners when a page's own news and relayed notices meet.
 */
import { openAwayVisit } from '../away/away-visit';
import { hideBanner, relayNotice, showBanner } from './tell';

test('news from elsewhere wait until the page’s own banner has been read', () => {
  const page = openAwayVisit('returned');
  const shown = () => page.get().banner?.text;
  showBanner(page, 'logged');
  relayNotice(page, 'badge');
  relayNotice(page, 'streak');
  expect(shown()).toBe('logged');
  hideBanner(page);
  expect(shown()).toBe('badge');
  // The page's own banner replaces a notice at once, while the notice still in the queue keeps its
  // place.
  showBanner(page, 'next book');
  expect(shown()).toBe('next book');
  hideBanner(page);
  expect(shown()).toBe('streak');
  hideBanner(page);
  expect(shown()).toBeUndefined();
});
