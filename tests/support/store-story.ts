/*
 * Builds one long list of store calls, each a name followed by its arguments, for a runner to play
 * in order. The list resets the store, writes a small generated family into it, changes that
 * family in many ways and then reads. Nothing is executed here: the ids come from the generated
 * rows in memory, so the whole script is fixed before the first call runs. The order is part of
 * the story, since later calls use the book `new` and rows that earlier calls touched.
 */
import { type StoreCall } from '@/ui/dev/store-calls';

import { largeFamily, statementsFor } from './large-family';

/**
 * The story needs at least two children to reorder, and two lists, as it follows the second and
 * unfollows the first.
 */
const SMALL = { books: 240, readings: 900, lists: 6, children: 2 };

/** What a family does with its library, and all that its screens read afterwards. */
export function storeStory(): StoreCall[] {
  // A fixed moment instead of the clock. The days and months asked for at the end, such as
  // `2026-05-01` and `2026-04`, lie close to it. It has no zone, so it is noon wherever the story
  // is told.
  const family = largeFamily(SMALL, new Date('2026-05-01T12:00:00'));
  const idsOf = (table: string) => family[table]!.map((row) => row.id);
  const [child] = idsOf('children');
  const [list, secondList] = idsOf('book_lists');
  const [box] = idsOf('family_sets');
  const [hall, bedroom] = idsOf('book_locations');
  // The first book with a parent serves as the volume and its parent as the set, so the two belong
  // together in the calls below. Without such a book, the next line would throw.
  const volume = family.books!.find((book) => book.parent_id)!;
  const set = volume.parent_id;
  // These two are also the first of `some`, so the reads on twenty books include one that went
  // away and came back, and one that was taken off the shelf.
  const [first, second] = idsOf('books');
  const some = idsOf('books').slice(0, 20);

  const note = family.family_notes![0]!.id;
  const word = family.family_vocab![0]!.id;
  // The whole row is kept, because the reads at the end also need its book and its child.
  const log = family.reading_logs![0]!;
  const goals = {
    ...{ focuses: ['睡前安抚'], times_per_week: 5, minutes_per_session: 15, en_share: null },
    ...{ lang_mix: null, plan_style: null, list_id: null, list_per_week: null },
  };

  // Each pair of SQL and parameters becomes a `run` call, so the seed travels in the same list as
  // the named calls.
  const seed = statementsFor(family).map(([sql, params]): StoreCall => ['run', sql, params]);
  const insight = { min_age: 3, max_age: 6 };
  // The order matters. `new` is saved first, as many later changes refer to it, and is then
  // offered again with the ISBN of `volume`, which the search at the end looks for. The bedroom
  // gets its spot before the hall is merged and deleted. The list gets `new` and the set before
  // the two are reordered, and the wish for `new` is requested before it is reviewed.
  const changes: StoreCall[] = [
    ['saveSharedBooks', [{ id: 'new', isbn: '1', title: '新书', insight, isbn_shared: true }]],
    ['saveSharedBookIfNewer', { id: 'new', isbn: volume.isbn, title: 'New', series: null, rev: 3 }],
    ['addLocalBook', { isbn: '2', title: 'Ours' }],
    ['noteSetMembers', set, [{ id: first, member: true, set_no: 9 }]],
    ['markAway', set, 'given'],
    ['markAwayUndoable', first, 'returned', null],
    ['restoreFromAway', first],
    ['shelveSetVolumes', set, [volume.id, 'new'], false],
    ['shelveSetVolumes', set, [volume.id], true],
    ['setSetLocation', set, bedroom, true],
    ['createSpot', bedroom, { x: 0, y: 0, w: 0.5, h: 0.5 }, 'Top'],
    ['reorderShelfPhotos', bedroom, [bedroom]],
    ['mergeShelfInto', hall, bedroom],
    ['deleteLocation', hall],
    ['ensureLender', 'Book bus'],
    ['createFamilySet', 'Bears', some.slice(0, 3)],
    ['setFamilySetLocation', box, bedroom, false],
    ['setFamilyFact', 'new', 'language_of_text', 'ja'],
    ['removeFromShelf', second],
    ['moveScanRecords', first, 'new', [], true],
    ['moveBookNotesAndVocab', first, 'new'],
    ['moveBookRefs', first, 'new'],
    ['saveScanShot', 'new', 'x'],
    ['pruneScanShots'],
    ['savePageEvidenceDraft', { bookId: 'new', images: ['x'] }],
    ['prunePageEvidenceDrafts'],
    ['addReadingLog', 'new', child, 12, null, null, { mode: 'solo', page_no: 7 }],
    ['updateReadingLog', log.id, { read_at: '2026-05-01 08:00:00', finished: true }],
    ['saveReadingFeedback', log.id, { reaction: 'loved', reason_tags: ['funny'] }],
    ['addFamilyNote', 'new', 'Again!', true],
    ['updateFamilyNote', note, { body: 'Once more' }],
    ['addFamilyVocab', 'new', 'bear', 'A bear sat.'],
    ['updateFamilyVocab', word, { meaning_zh: '熊' }],
    ['upsertChild', { name: 'Ann', birthday: '2022-02-02' }],
    ['reorderChildren', idsOf('children').reverse()],
    ['saveGoalsForChild', child, goals],
    ['savePlanLocal', child, { days: [] }],
    ['addPlanPick', 'new', child],
    ['migrateLegacyFollows'],
    ['followList', child, secondList],
    ['unfollowList', child, list],
    ['starList', secondList],
    ['createBookList', 'Summer'],
    ['addBookToList', list, 'new'],
    ['addSetToList', list, set],
    ['reorderListItems', list, ['new', set]],
    ['setListItemNote', list, 'new', 'First'],
    ['removeBookFromList', list, 'new'],
    ['addWishlist', second, child, 'detail'],
    ['requestWish', 'new', child],
    ['reviewWish', 'new', 'pending', 'declined', 'later', 'At Christmas', null],
    ['repointWishlist', second, first],
  ];
  const whole = [
    ...[
      'listShelfBooks',
      'listAwayBooks',
      'listPartialSets',
      'countCatalogVolumes',
      'loadFoldSets',
    ],
    ...['listFamilySets', 'countVolumesByParent', 'listLenders', 'listShelves', 'listReadBefore'],
    ...['listRecentLocationNames', 'shelfLanguageCounts', 'countShelfBooks', 'getReadBeforeIds'],
    ...['listPageEvidenceDraftCounts', 'collectPendingBooks', 'hasFamilyData', 'collectDirty'],
    ...['listWishlist', 'countActiveWishlist', 'listPendingWishes', 'listUnshelvedWishes'],
    ...['hasUnshelvedWishes', 'findWishlistShelfMatches', 'listBookLists', 'countBookLists'],
    ...['listFollowedListTitles', 'listFollowsByChild', 'listChildren', 'countPickableBooks'],
    ...['getLogCountsByChild', 'listShelfAbilityScores', 'listPendingLocationPhotos'],
  ].map((name): StoreCall => [name]);
  // A read that takes more than the child has to be written out in the list below, as
  // `countLogsInMonth` is.
  const ofChild = [
    ...['getReadBookIds', 'listLogsPage', 'countLogsByMode', 'getReadingNow', 'getShelfReadCounts'],
    ...['getStats', 'getTotals', 'getWeekBookIds', 'getWeekLogCount', 'getWeekMinutes'],
    ...[
      'getStreakDays',
      'getWeekBars',
      'readLogsForAnalytics',
      'getGoalsForChild',
      'listPlanPicks',
    ],
    ...['getLatestPlan', 'listPlanHistory', 'listFollowedListIds'],
  ].map((name): StoreCall => [name, child]);
  // Two calls per name: `getBook` gives `['getBook', 'new']` and then `['getBook', volume.id]`,
  // one book that the story made and one that came with the seed as part of a set.
  const ofBook = [
    ...['getBook', 'getAwayState', 'shelfPresence', 'getEffectiveBookLocation', 'getBookLocation'],
    ...['getFollowedSetId', 'getParentLocationId', 'getSetOfVolume', 'getFamilySetOfBook'],
    ...['getShelfSetId', 'getReadBefore', 'getScanShot', 'getPageEvidenceDraft', 'getWishRow'],
    ...[
      'isWishlisted',
      'listFamilyNotes',
      'listCoreadNotes',
      'listFamilyVocab',
      'countFamilyVocab',
    ],
    ...['listIdsContainingBook', 'listIdsCoveringVolume', 'listLogsForBook', 'getBookReadStats'],
    ...['getFinishedBookStats', 'listReadingLogIdsForBook'],
  ].flatMap((name): StoreCall[] => [
    [name, 'new'],
    [name, volume.id],
  ]);
  // `set` is the parent of a volume. The family's own set is `box`, and its reads are written out
  // below.
  const ofSet = [
    ...['listVolumes', 'listAllVolumes', 'listSetShelfState', 'listMissingVolumes'],
    ...['getSetLocationGroups', 'hasSetMembers'],
  ].map((name): StoreCall => [name, set]);
  // The array is a single argument and isn't spread, so each name makes one call with the same
  // twenty ids.
  const ofBooks = [
    ...['getBookTitles', 'shelfStateFor', 'getOffShelfBookIds', 'getOwnLocations', 'getScanShots'],
    ...['listPickableGroups', 'listIdsContainingAll', 'listBookRefs', 'getReadStatsFor'],
    ...['getVolumeReadState'],
  ].map((name): StoreCall => [name, some]);

  // The reset must stand before the seed, or it would run on the rows just written. The reads
  // follow the last change, so they show what all the changes together have left.
  // `hasReadingLogOn`, for example, asks for the day to which `updateReadingLog` moved the first
  // log.
  return [
    ['resetLocalData'],
    ...seed,
    ...changes,
    ...whole,
    ...ofChild,
    ...ofBook,
    ...ofSet,
    ...ofBooks,
    ['findBooksByScannedIsbn', volume.isbn],
    ['listSetVolumeIds', [set]],
    ['setIsMine', set, volume.id, true],
    ['countSetStrays', set, bedroom],
    ['countVolumesWithOwnLocation', set, volume.id],
    ['countBooksAtLocation', bedroom],
    ['countFamilySetStrays', box, hall],
    ['listBorrowedFrom', family.book_locations!.at(-1)!.id],
    ['listFamilySetBooks', box],
    ['listFamilySetAway', box],
    ['getBookList', list],
    ['listBookListItems', list, child],
    ['listPickableBooks', '熊'],
    ['getMyReaction', log.book_id, log.child_id],
    ['listReactionLogs', log.book_id, null],
    ['getLatestLogIdBy', volume.id, null],
    ['getLatestReadingLogOwner', volume.id],
    ['hasReadingLogOn', '2026-05-01'],
    ['countLogsInMonth', child, '2026-04'],
    ['countLogsInRange', child, '2026-01-01', '2026-04-30'],
    ['getLogDatesByBook', '2026-04-01', child],
  ];
}
