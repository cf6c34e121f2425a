/*
 * Checks how returned books are filtered, grouped and counted, first on plain objects and then
 * through the store with inserted rows. Both tests turn on sets: in a trip a set stands for its
 * volumes, while in the counts the volumes stand for the set.
 */
import { type AwayBook, markAway } from '@/store/away';

import { insert, insertBooks } from '../../../tests/support/rows';
import { loadLender } from './load-lender';
import { countEntries, returnedTo, tripsOf, withoutVolumes } from './trips';

/**
 * By default a single book returned to 'library' on an unknown day, so each case names only what
 * differs. The cast is needed because not all fields of AwayBook are filled in.
 */
const book = (id: string, more: Partial<AwayBook> = {}): AwayBook =>
  ({
    id,
    title: id,
    author: null,
    series: null,
    kind: 'single',
    parent_id: null,
    away_reason: 'returned',
    away_at: null,
    lender_id: 'library',
    ...more,
  }) as AwayBook;

test('a returned set counts once, and trips follow the days of return', () => {
  const away = [
    book('moon', { away_at: '2026-05-02 18:00:00' }),
    book('box', { kind: 'set', away_at: '2026-05-02 10:00:00' }),
    book('volume', { kind: 'volume', parent_id: 'box', away_at: '2026-05-02 10:00:00' }),
    book('given', { away_reason: 'given' }),
    book('elsewhere', { lender_id: null }),
    book('tea', { away_at: '2026-04-01 10:00:00', author: 'Moonen' }),
    book('old'),
  ];
  // Leaves moon, box, tea and old: 'given' has another reason, 'elsewhere' has no lender, and
  // 'volume' is covered by its set.
  const returned = withoutVolumes(returnedTo(away, 'library'));
  // Flattens each trip to its day followed by the ids of its books.
  const told = (query: string) =>
    tripsOf(returned, query).map(({ day, books }) => [day, ...books.map(({ id }) => id)]);
  expect(told('')).toEqual([
    ['2026-05-02', 'moon', 'box'],
    ['2026-04-01', 'tea'],
    ['', 'old'],
  ]);
  // 'tea' is found through its author, Moonen.
  expect(told('moon')).toEqual([
    ['2026-05-02', 'moon'],
    ['2026-04-01', 'tea'],
  ]);
  // The set 'box' isn't counted, which leaves moon, tea and old.
  expect(countEntries(returned)).toBe(3);
  // With nothing but sets the filter gives 0, so the number of sets is used.
  expect(countEntries([{ kind: 'set' }, { kind: 'set' }])).toBe(2);
  expect(returnedTo(away, null).map(({ id }) => id)).toEqual(['elsewhere']);
});

test('a borrowed set counts by its books, at home and returned', async () => {
  await insert('book_locations', { id: 'library', name: 'Library', kind: 'lender' });
  const volumes = ['one', 'two'].map((id) => ({ id, kind: 'volume', parent_id: 'set' }));
  await insertBooks(
    { id: 'set', kind: 'set' },
    ...volumes.map((one) => ({ ...one, shelved: true })),
  );
  await insert('family_books', { id: 's', book_id: 'set', location_id: 'library' });
  expect(await loadLender('library')).toMatchObject({ borrowedCount: 2, returnedCount: 0 });
  // Only the set's id is given, yet both volumes move from one count to the other.
  await markAway('set', 'returned');
  expect(await loadLender('library')).toMatchObject({ borrowedCount: 0, returnedCount: 2 });
});
