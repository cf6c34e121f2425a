/*
 * Lets people ask for books, answer wishes and end them. `asking` stands apart from `wishes`, so a
 * caller can offer it alone.
 */
import { type Doings, NothingThere } from '../hand';

export const asking = {
  'asks for a book': async ({ app, book, child }) => app.wishes.requestWish(book(), await child()),
} satisfies Doings;

export const wishes = {
  'wishes for a book': async ({ app, book, child }) =>
    app.wishes.addWishlist(book(), await child(), 'detail'),
  'answers a wish': async ({ app, chance, one }) => {
    // Anybody but a manager stops here, before a wish is picked.
    if (!(await app.getMyAccess()).isManager) throw new NothingThere('right');
    // Only deleted wishes are left out, so an answered one may come up again.
    const [book, answer] = [
      one('wishlist', 'book_id'),
      chance.pick(['approved', 'declined'] as const),
    ];
    const me = await app.kvGet('user_id');
    await app.wishes.reviewWish(book, 'pending', answer, 'later', null, me);
  },
  'ends a wish': async ({ app, one }) => app.wishes.removeWishlist(one('wishlist', 'book_id')),
} satisfies Doings;
