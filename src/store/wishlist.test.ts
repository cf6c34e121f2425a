/*
 * Takes wishes through their whole life against the local database: asked for, answered, removed,
 * listed, matched with shelf books and moved onto them. Several tests look at the `wishlist` rows
 * themselves, because it matters whether an action reuses a row or adds one. The later tests also
 * save edition hints and dismiss matches, since both change which wishes count as settled.
 */
import { resetLocalData } from './db';
import { dismissWishlistMatch, saveWishEditions, wishOtherEditions } from './wish-editions';
import { findWishlistShelfMatches } from './wish-matches';
import {
  addWishlist,
  countActiveWishlist,
  getWishRow,
  isWishlisted,
  listPendingWishes,
  listWishlist,
  nudgeWish,
  removeWishlist,
  repointWishlist,
  requestWish,
  reviewWish,
} from './wishlist';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

beforeEach(() => resetLocalData());

test('a request goes from asked to answered and can be asked again', async () => {
  await insertBooks({ id: 'bear' });
  await requestWish('bear', 'mia');
  expect(await isWishlisted('bear')).toBe(false);
  expect(await listPendingWishes()).toMatchObject([{ book_id: 'bear', child_id: 'mia' }]);

  await reviewWish('bear', 'pending', 'declined', 'later', ' soon ', 'ann');
  // The other parent answers, too, but the request isn't open any more.
  await reviewWish('bear', 'pending', 'approved', null, null, 'tom');
  // Still the first answer: the second call looks for rows in the state `pending` and finds none.
  expect(await getWishRow('bear')).toMatchObject({ review_reason: 'later', review_note: 'soon' });
  await reviewWish('bear', 'declined', 'approved', 'later', 'soon', 'ann');
  // The reason and note passed with the approval are not stored; they belong to declined requests
  // only.
  expect(await getWishRow('bear')).toMatchObject({ review_reason: null, review_note: null });
  expect(await isWishlisted('bear')).toBe(true);

  await requestWish('bear', 'mia');
  expect(await getWishRow('bear')).toMatchObject({ review_status: 'pending', reviewed_by: null });
  // Asking again reopens the same child's row. A request by another child, below, gets its own.
  expect(await rowsOf('wishlist')).toHaveLength(1);

  await requestWish('bear', 'leo');
  const [, leos] = await rowsOf<{ id: string }>('wishlist');
  await nudgeWish(leos!.id);
  expect(await rowsOf('wishlist')).toMatchObject([
    { child_id: 'mia', nudged_at: null },
    { child_id: 'leo', nudged_at: expect.any(String) },
  ]);
  // `moon` isn't in `books`: a request can be written before the book is known.
  await requestWish('moon', 'mia');
  const wishes = (await rowsOf('wishlist')).map((row) => `${row.book_id} ${row.child_id}`);
  expect(wishes).toEqual(['bear mia', 'bear leo', 'moon mia']);
});

test('a parent’s wish is not bound by the answer to a request', async () => {
  await insertBooks({ id: 'bear' });
  await requestWish('bear', 'mia');
  await reviewWish('bear', 'pending', 'declined', 'content', 'no', 'ann');
  // A declined request doesn't count as an existing wish, so this adds a second row and leaves the
  // answer to the child untouched.
  await addWishlist('bear', null, 'search');
  expect(await rowsOf('wishlist')).toMatchObject([
    { child_id: 'mia', review_status: 'declined', review_reason: 'content' },
    { child_id: null, review_status: null },
  ]);

  await removeWishlist('bear');
  // Both rows are deleted by now, and one of them is revived. Its old answer has to go, or a
  // revived declined request would not count as wished.
  await addWishlist('bear', null, 'search');
  expect(await isWishlisted('bear')).toBe(true);
  expect(await countActiveWishlist()).toBe(1);
  expect(await rowsOf('wishlist', 'deleted = 0')).toMatchObject([
    { deleted: 0, source: 'search', review_reason: null, review_note: null, reviewed_by: null },
  ]);
});

test('each wished book once: open requests first, settled ones last', async () => {
  await insertBooks(
    { id: 'own', insight: '{"summary":', buy_links: '7' },
    { id: 'asked' },
    { id: 'asked-shelved', shelved: true },
    { id: 'shelved', shelved: true },
    { id: 'edition', shelved: true },
    { id: 'other' },
  );
  const cover_url = '/covers/photographed-ph.jpg';
  // Off the shelf, but with an `away_reason`, so the cover of this row still takes precedence over
  // the catalogue's.
  const away = { deleted: 1, away_reason: 'given', cover_url };
  await insert('family_books', { id: 'away', book_id: 'own', ...away });
  const day = (n: number) => `2024-05-0${n} 10:00:00`;
  // By latest date the books would come as shelved (9), other (8), asked-shelved (5), asked (4),
  // own (3). Their groups are 3, 3, 1, 0 and 2, which gives the order expected below. `unknown`
  // has no row in `books` and drops out.
  await insert(
    'wishlist',
    { id: 'w1', book_id: 'own', created_at: day(1), note: 'for the trip' },
    { id: 'w2', book_id: 'own', created_at: day(3), review_status: 'declined', child_id: 'mia' },
    { id: 'w3', book_id: 'asked', created_at: day(2), review_status: 'pending', child_id: 'mia' },
    { id: 'w4', book_id: 'asked', created_at: day(4), note: 'blue one' },
    { id: 'w5', book_id: 'asked-shelved', created_at: day(5), review_status: 'pending' },
    { id: 'w6', book_id: 'shelved', created_at: day(9) },
    { id: 'w7', book_id: 'other', created_at: day(8) },
    { id: 'w8', book_id: 'unknown', created_at: day(8), review_status: 'declined' },
  );
  const edition = { id: 'edition', title: 'Edition', publisher: null, cover_url: null };
  expect(await saveWishEditions([{ book_id: 'other', edition }])).toBe(true);
  // The same hints again: nothing is written, and screens needn't reload.
  expect(await saveWishEditions([{ book_id: 'other', edition }])).toBe(false);

  const wishes = await listWishlist();
  expect(wishes.map((wish) => wish.book_id)).toEqual([
    'asked',
    'asked-shelved',
    'own',
    'shelved',
    'other',
  ]);
  // The open request `w3` speaks for the book, but it has no note and an older date, so both come
  // from `w4`.
  expect(wishes[0]).toMatchObject({
    id: 'w3',
    review_status: 'pending',
    created_at: day(4),
    note: 'blue one',
  });
  expect(wishes[2]).toMatchObject({
    id: 'w1',
    insight: null,
    buy_links: null,
    on_shelf: false,
    cover_url,
  });
  expect(wishes[4]).toMatchObject({ other_edition: edition });
  // `own` and `asked`. `other` is settled by its edition on the shelf, and `unknown` was declined.
  expect(await countActiveWishlist()).toBe(2);
  expect((await listPendingWishes()).map((wish) => wish.book_id)).toEqual(['asked']);
  await dismissWishlistMatch('other', 'edition');
  expect([...(await wishOtherEditions())]).toEqual([]);
});

test('a shelf book of the same work is found over names written in another way', async () => {
  // The titles differ only in spaces and punctuation. `wish` and `shelf` have no author name in
  // common; `bridge`, which isn't on the shelf, carries both and so connects them. `foreign` has
  // the same title but stays out because of its author.
  await insertBooks(
    { id: 'wish', title: '晚安，月亮', author: '玛丽' },
    { id: 'shelf', title: '晚安月亮', author: '[美] 克莱门 著' },
    { id: 'second', title: '晚安 月亮', author: '克莱门', shelved: true },
    { id: 'foreign', title: '晚安月亮', author: '王小明', shelved: true },
    { id: 'bridge', title: '晚安月亮！', author: '玛丽、克莱门' },
  );
  const cover_url = '/covers/photographed-ph.jpg';
  // Puts `shelf` on the shelf with a cover of its own, which the match has to show.
  await insert('family_books', { id: 'row', book_id: 'shelf', cover_url });
  await addWishlist('wish', null, 'detail');
  const match = async () => (await findWishlistShelfMatches()).get('wish')?.shelfBookId;

  expect(await match()).toBe('shelf');
  expect((await findWishlistShelfMatches()).get('wish')).toMatchObject({ shelfCover: cover_url });
  await dismissWishlistMatch('wish', 'shelf');
  // With the first pair dismissed, the next shelf book in catalogue order takes its place.
  expect(await match()).toBe('second');

  await addWishlist('bridge', null, 'detail');
  const wished = async () =>
    (await rowsOf('wishlist', 'deleted = 0')).map(({ book_id }) => book_id);
  // `second` has no wish yet, so the row itself moves and keeps its place before `bridge`.
  await repointWishlist('wish', 'second');
  expect(await wished()).toEqual(['second', 'bridge']);
  await addWishlist('wish', null, 'detail');
  // Now `second` is wished already, so the new wish is removed instead of moved; otherwise the
  // book would have two rows.
  await repointWishlist('wish', 'second');
  expect(await wished()).toEqual(['second', 'bridge']);
});
