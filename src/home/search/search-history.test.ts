/*
 * Runs the search history against the key-value store, covering how entries are matched, capped
 * and cleared.
 */
import { kvGet, kvSet } from '@/store/kv';

import {
  addSearchHistory,
  clearSearchHistory,
  loadSearchHistory,
  removeSearchHistory,
} from './search-history';

// The blank and the number are there to be dropped on reading, which leaves 'Dragons' and 'Owls'.
beforeEach(() => kvSet('search_history', JSON.stringify(['Dragons', ' ', 7, 'Owls'])));

test('the same search moves to the front in its new form', async () => {
  expect(await addSearchHistory('  dragons ')).toEqual(['dragons', 'Owls']);
  expect(await addSearchHistory('   ')).toEqual(['dragons', 'Owls']);
  expect(await removeSearchHistory('OWLS')).toEqual(['dragons']);
  expect(await removeSearchHistory('dragons')).toEqual([]);
  // Removing the last entry deletes the key instead of storing an empty list.
  expect(await kvGet('search_history')).toBeNull();
});

test('searches that end together are all kept, up to ten', async () => {
  await Promise.all(Array.from({ length: 11 }, (_, at) => addSearchHistory(`search ${at}`)));
  const entries = await loadSearchHistory();
  expect(entries).toHaveLength(10);
  // Eleven adds leave room for ten, so 'search 0' and both seeded entries fall off the end.
  expect([entries[0], entries[9]]).toEqual(['search 10', 'search 1']);
});

test('an unreadable list counts as empty, and clearing leaves nothing behind', async () => {
  await kvSet('search_history', '{"not":"a list"}');
  expect(await loadSearchHistory()).toEqual([]);
  await addSearchHistory('moon');
  await clearSearchHistory();
  expect(await kvGet('search_history')).toBeNull();
});
