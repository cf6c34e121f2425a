/*
 * Checks the texts and the search of ./wishes. The two tables each start from one plain wish,
 * change a few fields and compare the whole line, so the order of the parts and the separators
 * count too. The last test goes through the database, to search a wish as listWishlist returns it.
 */
import { addWishlist, listWishlist, type WishItem } from '@/store/wishlist';
import { strings } from '@/strings';

import { insertBooks } from '../../../tests/support/rows';
import { reviewLine, searchWishes, wishMeta } from './wishes';

/**
 * A fixed language, so the expected lines can be written out in full.
 */
const t = strings('en');
/**
 * A scanned wish that is neither at home nor under review, so each case names only what differs.
 * The cast covers the fields that are left out.
 */
const WISH = {
  book_id: 'b',
  child_id: 'mia',
  source: 'scan',
  created_at: '2020-03-05 10:00:00',
  insight: { listen_age: { min: 3, max: 6 } },
  ai_status: 'done',
  review_status: null,
  review_reason: null,
  review_note: null,
  on_shelf: false,
  other_edition: null,
} as WishItem;
/**
 * 'gone' isn't in here, which leads to the general words for a child.
 */
const names = new Map([['mia', 'Mia']]);

/**
 * A manager is told that the request waits for them, another adult that it waits for an admin.
 */
const parent = { isChild: false, isManager: true };
const gran = { isChild: false, isManager: false };
const mia = { isChild: true, isManager: false };

// Being on the shelf outranks both review states, hence null. The reason 'other' has no words of
// its own in the line, so the note follows the tag directly.
test.each<[string, Partial<WishItem>, typeof gran, string | null]>([
  ['a child’s wish that a parent noted', {}, parent, null],
  ['a request', { review_status: 'pending' }, parent, 'Mia wants this · waiting for you'],
  [
    'a request that others answer',
    { review_status: 'pending' },
    gran,
    'Mia wants this · waiting for an admin',
  ],
  ['a request that came true', { review_status: 'pending', on_shelf: true }, parent, null],
  [
    'a request of nobody known',
    { review_status: 'pending', child_id: 'gone' },
    parent,
    'Your child wants this · waiting for you',
  ],
  ['the child’s own request', { review_status: 'pending' }, mia, 'Waiting for a grown-up'],
  [
    'a refusal with a reason',
    { review_status: 'declined', review_reason: 'borrow', review_note: 'On Saturday' },
    mia,
    "Not yet · Let's borrow it first · On Saturday",
  ],
  [
    'a refusal for another reason',
    { review_status: 'declined', review_reason: 'other', review_note: 'Later' },
    mia,
    'Not yet · Later',
  ],
  ['a refused book that is at home', { review_status: 'declined', on_shelf: true }, mia, null],
])('the review line tells of %s', (_, change, who, line) => {
  expect(reviewLine({ ...WISH, ...change }, { names, ...who }, t)).toBe(line);
});

/**
 * Counts back from today, so the ages don't drift as time passes. toISOString works in UTC and may
 * shift the birthday by a day, which changes no verdict: 4 or 3 years both lie within 3–6, and 1
 * or 2 are both below it.
 */
const born = (years: number) => {
  const day = new Date();
  day.setFullYear(day.getFullYear() - years);
  return { birthday: day.toISOString().slice(0, 10) } as Parameters<typeof wishMeta>[1];
};

// 'list' has no entry among the sources and falls back to 'Added'. The note about the analysis
// stands where the ages would, so that case also sets `insight` to null. At home, source and ages
// both give way to the date.
test.each<[string, Partial<WishItem>, Parameters<typeof wishMeta>[1], string]>([
  ['fits', {}, born(4), 'Scanned · 3/5/2020 · Ages 3–6 — a good fit'],
  ['can wait', {}, born(1), 'Scanned · 3/5/2020 · Ages 3–6 — can wait a bit'],
  ['nobody to fit', {}, null, 'Scanned · 3/5/2020 · Ages 3–6'],
  [
    'still read by the service',
    { insight: null, ai_status: 'pending', source: 'list' },
    null,
    'Added · 3/5/2020 · AI analysing — the verdict will appear here',
  ],
  ['at home', { on_shelf: true }, null, 'On the shelf · wished on 3/5/2020'],
])('below the title: %s', (_, change, child, line) => {
  expect(wishMeta({ ...WISH, ...change }, child, t)).toBe(line);
});

// The stored number has no hyphens and the query does, so this also covers how the search evens
// them out.
test('a wish is found by its ISBN', async () => {
  await insertBooks({ id: 'moon', isbn: '9780064430173' });
  await addWishlist('moon', null, 'search');
  expect(searchWishes(await listWishlist(), '978-0-06-443017-3')).toHaveLength(1);
});
