/*
 * Lets people fill family book lists and star or follow others. Rows to act on come from the
 * phone's own tables through `one`, so a doing ends with `NothingThere` while the phone has no
 * fitting list.
 */
import { type Doings, type Hand } from '../hand';

/**
 * `kind` goes into the SQL unescaped, so it has to stay a fixed literal.
 */
const listOf = ({ one }: Hand, kind: 'family' | 'official') =>
  one('book_lists', 'id', `deleted = 0 AND kind = '${kind}'`);
const own = (hand: Hand) => listOf(hand, 'family');
const official = (hand: Hand) => listOf(hand, 'official');

/**
 * List and book are picked separately, so a removal may name a book from another list.
 */
export const lists = {
  'begins a list': async ({ app, news }) => app.lists.createBookList(news()),
  'adds to a list': async (hand) => hand.app.addBookToList(own(hand), hand.book()),
  'takes from a list': async (hand) =>
    hand.app.removeBookFromList(own(hand), hand.one('book_list_items', 'book_id')),

  'stars a list': async (hand) => hand.app.stars.starList(official(hand)),
  'takes a star back': async ({ app, one }) => app.stars.unstarList(one('list_stars', 'list_id')),
  'follows a list': async (hand) =>
    hand.app.follows.followList(await hand.child(), hand.one('book_lists')),
  'follows a list no longer': async ({ app, child, one }) =>
    app.follows.unfollowList(await child(), one('list_follows', 'list_id')),
} satisfies Doings;
