/*
 * Checks how away books become list rows, mostly by comparing row keys in order. The helpers make
 * books and run them through the same two steps that the screen uses, toAwayShelf and then
 * awayRows.
 */
import { searchTokens } from '@/lib/search-tokens';
import { type AwayBook } from '@/store/away';
import { strings } from '@/strings';

import { type AwayFilter, awayRows, toAwayShelf } from './rows';

const t = strings('en');
/**
 * Shared by all tests and never reset, and each call of away uses up a day even if away_at is
 * overridden. The 17 books made here reach down to day 12; from the 20th on, the day would have a
 * single digit.
 */
let day = 28;

/** Makes a returned book. Each further one went back a day earlier. */
const away = (id: string, lender: string | null, fields: Partial<AwayBook> = {}) =>
  ({
    id,
    title: id,
    kind: 'single',
    parent_id: null,
    author: null,
    series: null,
    away_reason: 'returned',
    away_at: `${new Date().getFullYear()}-03-${day--} 10:00:00`,
    lender_id: lender,
    lender_name: lender && `The ${lender}`,
    ...fields,
  }) as AwayBook;

const rows = (books: AwayBook[], filter: AwayFilter = 'returned', query = '') =>
  awayRows(toAwayShelf(books), filter, searchTokens(query), t).map((row) => row.key);

test('the latest three lenders have lanes, the others and nobody a line', () => {
  // Five lenders are more than the three lanes, so d and e follow under the older header. The book
  // without a lender is the third latest, yet its line comes last.
  const books = ['a', 'b', null, 'c', 'd', 'a', 'e'].map((lender, at) => away(`${at}`, lender));
  expect(rows(books)).toEqual(
    'intro lane:a lane:b lane:c older place:d place:e place:none'.split(' '),
  );
  // Two lenders fit into lanes, so the older header is gone.
  const few = books.filter(({ lender_id }) => !lender_id || lender_id < 'c');
  expect(rows(few)).toEqual(['intro', 'lane:a', 'lane:b', 'place:none']);
  expect(awayRows(toAwayShelf([away('x', null)]), 'returned', [], t)).toEqual([
    expect.objectContaining({ key: 'place:none', lenderId: null, first: true, last: true }),
  ]);
});

test('a search lists the books under whom they went back to', () => {
  const books = [away('cat one', null), away('cat two', 'a'), away('dog', 'b')];
  expect(rows(books, 'returned', 'cat')).toEqual(['h:a', 'cat two', 'h:', 'cat one']);
  // The query is an ISBN-10 with hyphens and the book has an ISBN-13; they share the digits
  // 006443017.
  const given = away('owl', null, { away_reason: 'given', isbn: '9780064430173' });
  expect(rows([...books, given], 'all', '0-06-443017-0')).toEqual(['owl']);
});

test('a set that left as a whole is one card, and its books count for the lender', () => {
  const set = away('set', 'a', { kind: 'set' });
  // The volumes need exactly the set's away_at to count as having left with it.
  const { away_at } = set;
  const of = { parent_id: 'set', away_at, author: 'Ada Bell' };
  const volumes = [1, 2, 3].map((at) => away(`Moon ${at}`, 'a', of));
  const books = [set, ...volumes, away('lost', null, { away_reason: 'lost', parent_id: 'set' })];
  expect(rows(books, 'all')).toEqual(['set', 'lost']);
  // Neither word is in the set's own title or author; the match comes from its volumes.
  expect(rows(books, 'all', 'moon bell')).toEqual(['set']);
  // Index 0 is the intro. The lane holds one card, the set, but counts its 3 volumes.
  expect(awayRows(toAwayShelf(books), 'returned', [], t)[1]).toMatchObject({ count: 3 });
  expect(toAwayShelf(books).counts).toEqual({ returned: 3, given: 0, lost: 1, elsewhere: 0 });
});
