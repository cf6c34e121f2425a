import { type StoreCall } from '@/ui/dev/store-calls';

import { largeFamily, statementsFor } from './large-family';

const SMALL = { books: 240, readings: 900, lists: 6, children: 2 };

/** What a family does with its library, and all that its screens read afterwards. */
export function storeStory(): StoreCall[] {
  const family = largeFamily(SMALL, new Date('2026-05-01T12:00:00'));
  const idsOf = (table: string) => family[table]!.map((row) => row.id);
  const [child] = idsOf('children');
  const [list] = idsOf('book_lists');
  const [box] = idsOf('family_sets');
  const [hall, bedroom] = idsOf('book_locations');
  const volume = family.books!.find((book) => book.parent_id)!;
  const set = volume.parent_id;
  const [first, second] = idsOf('books');
  const some = idsOf('books').slice(0, 20);

  const seed = statementsFor(family).map(([sql, params]): StoreCall => ['run', sql, params]);
  const changes: StoreCall[] = [
    [
      'saveSharedBooks',
      [
        {
          id: 'new',
          isbn: '1',
          title: '新书',
          insight: { min_age: 3, max_age: 6 },
          isbn_shared: true,
        },
      ],
    ],
    ['saveSharedBookIfNewer', { id: 'new', isbn: volume.isbn, title: 'New', series: null, rev: 3 }],
    ['noteSetMembers', set, [{ id: first, member: true, set_no: 9 }]],
    ['markAway', set, 'given'],
    ['shelveSetVolumes', set, [volume.id, 'new'], false],
    ['setSetLocation', set, bedroom, true],
    ['deleteLocation', hall],
    ['setFamilySetLocation', box, bedroom, false],
    ['setFamilyFact', 'new', 'language_of_text', 'ja'],
    ['removeFromShelf', second],
    ['moveScanRecords', first, 'new', [], true],
    ['moveBookRefs', first, 'new'],
    ['addBookToList', list, 'new'],
    ['addWishlist', second, child, 'detail'],
    ['reorderChildren', idsOf('children').reverse()],
  ];
  const reads: StoreCall[] = [
    ...[
      'listShelfBooks',
      'listAwayBooks',
      'listPartialSets',
      'countCatalogVolumes',
      'loadFoldSets',
    ],
    ...['listFamilySets', 'countVolumesByParent', 'listLenders', 'listShelves', 'listReadBefore'],
    ...['listWishlist', 'countActiveWishlist', 'listBookLists', 'listChildren', 'countShelfBooks'],
    ...['collectPendingBooks', 'countPickableBooks', 'hasFamilyData'],
  ].map((name): StoreCall => [name]);
  return [
    ['resetLocalData'],
    ...seed,
    ...changes,
    ...reads,
    ['getBook', 'new'],
    ['getBookTitles', some],
    ['shelfStateFor', some],
    ['findBooksByScannedIsbn', '1'],
    ['listSetShelfState', set],
    ['getSetLocationGroups', set],
    ['listSetVolumeIds', [set]],
    ['getEffectiveBookLocation', volume.id],
    ['countBooksAtLocation', bedroom],
    ['listFamilySetBooks', box],
    ['listBookListItems', list, child],
    ['listPickableGroups', some],
    ['listLogsPage', child],
    ['countLogsByMode', child],
    ['getReadingNow', child],
    ['getShelfReadCounts', child],
    ['getStats', child],
    ['getTotals', child],
    ['listFamilyVocab', first],
    ['collectDirty'],
  ];
}
