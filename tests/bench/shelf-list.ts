/*
 * Measures the work that turns a stored shelf into a picture: folding the books, arranging them by
 * title, and filtering them down to rows after a keystroke. The large family is written to the
 * database and read back once, before any timing. Each step then works on the result of the one
 * before, prepared outside the measured function, so that a figure covers its own step alone. The
 * yardstick for all of them is a plain sort of the same books by title.
 */
import { arrange, displayBooks } from '@/home/list/arrange';
import { bookRules, countChips, inLanguage, searchShelf } from '@/home/facts/filters';
import { foldShelf } from '@/home/facts/fold';
import { rowOffsets, shelfRows } from '@/home/list/rows';
import { searchTokens } from '@/lib/search-tokens';
import { type ShelfView } from '@/shelf/view-settings';
import { getDb, resetLocalData } from '@/store/db';
import { listFamilySets, loadFoldSets } from '@/store/family-sets';
import { listPartialSets } from '@/store/sets';
import { listShelfBooks } from '@/store/shelf-books';

import { largeFamily, storeRows } from '../support/large-family';
import { compare } from './figure';

const BY_TITLE: ShelfView = { order: 'title', layout: 'grid', sets: 'spread', overrides: {} };

/** Repeats work that only takes a few milliseconds, so that its time can be measured. */
const manyTimes = (act: () => unknown) => async () => {
  // The result of `act` is dropped and not awaited, so only synchronous work can be measured this
  // way.
  for (let time = 0; time < 20; time += 1) act();
};

/** What happens between a touch and the next picture of a large shelf. */
export async function benchShelfList(): Promise<void> {
  await resetLocalData();
  await storeRows(await getDb(), largeFamily());
  const content = {
    shelfBooks: await listShelfBooks(),
    partialSets: await listPartialSets(),
    familySets: await listFamilySets(),
    foldSets: await loadFoldSets(),
  };
  const books = content.shelfBooks;
  // `map` builds a new array, so `sort` leaves the order of `books` alone, and each round starts
  // from the same input.
  const sorted = manyTimes(() =>
    books
      .map((book) => ({ book, key: book.title.toLowerCase() }))
      .sort((a, b) => Number(a.key > b.key) - Number(a.key < b.key)),
  );

  const shelf = foldShelf(content, '');
  await compare(
    'Folding 5,000 books',
    manyTimes(() => foldShelf(content, '')),
    sorted,
    3,
  );

  const displayed = displayBooks(shelf, BY_TITLE);
  await compare(
    'Their order by title',
    manyTimes(() => arrange(displayed, shelf, BY_TITLE, 0)),
    sorted,
    8,
  );

  const arranged = arrange(displayed, shelf, BY_TITLE, 0);
  const rules = bookRules(shelf, { readIds: new Set(), fits: ({ min }) => min > 3 });
  const keystroke = manyTimes(() => {
    const spoken = inLanguage(arranged.books, 'zh', shelf);
    const found = searchShelf(spoken, searchTokens('雨'), shelf);
    // The counts are used nowhere. They are made because each keystroke has to pay for them, too.
    countChips(found, rules);
    const filtered = found.filter(rules.unread);
    const { sections } = arranged;
    const rows = shelfRows({
      books: filtered,
      sections,
      layout: 'grid',
      columns: 3,
      volumesUnder: () => [],
    });
    return rowOffsets(rows, 200);
  });
  await compare('A letter typed into their search', keystroke, sorted, 3);
  await resetLocalData();
}
