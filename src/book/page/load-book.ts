import { getCurrentChild } from '@/api/current-child';
import { type FamilyMember, getCachedMembers, getMyUserId } from '@/api/family-members';
import { allOf } from '@/lib/all-of';
import { isUnidentified, looksLikeSetTitle } from '@/lib/book-title';
import { soloPlanMinutes } from '@/milestones/week-progress';
import { allLeaveWith, type AwayReason, type AwayState, getAwayState } from '@/store/away';
import {
  getBookLocation,
  getEffectiveBookLocation,
  getFollowedSetId,
  getOwnLocations,
  isSetBorrowed,
  listLocations,
} from '@/store/book-places';
import { type Book, getBook } from '@/store/books';
import { type Child, listChildren } from '@/store/children';
import { type FamilyNote, listFamilyNotes } from '@/store/family-notes';
import { getFamilySetOfBook } from '@/store/family-sets';
import { listIdsContainingBook } from '@/store/list-items';
import { type Location, type LocationChain, locationTree } from '@/store/location-tree';
import { countBooksAtLocation } from '@/store/locations';
import { isPlanPicked } from '@/store/plan-picks';
import { type ReactionLog, reactionsIn } from '@/store/reactions';
import { getReadBefore } from '@/store/read-books';
import { type ReadingLog, listLogsForBook } from '@/store/reading-logs';
import {
  type BookReadStats,
  getVolumeReadState,
  statsOfLogs,
  type VolumeReadState,
} from '@/store/reading-stats';
import { getScanShot } from '@/store/scan-shots';
import { scannedIsbnForBook } from '@/store/scanned-books';
import { isSetHintDismissed, isSetHintMenuSeen } from '@/store/set-hints';
import { getSetMemberNo, hasSetMembers } from '@/store/set-members';
import { getSetLocationGroups } from '@/store/set-places';
import { listAllVolumes, listMissingVolumes, listSetShelfState, listVolumes } from '@/store/sets';
import { getFiling, isOnShelf } from '@/store/shelf';
import { isWish, listWishRows, type WishRow } from '@/store/wishlist';

import { getSavedCoverEdit, type SavedCoverEdit } from '../cover/saved-edit';

export type BookLog = ReadingLog & { child_name: string | null };

/** Volumes of a set that stand at the same place; `name` is null for those without a place. */
interface PlaceGroup {
  name: string | null;
  chain: LocationChain | null;
  count: number;
}

/** Where the book stands at home. */
interface BookPlace {
  location: Location | null;
  locationChain: LocationChain | null;
  /** The place is that of the set; the book has none of its own. */
  locationInherited: boolean;
  borrowedWithSet: boolean;
  /** The places of a set's volumes, if they stand at more than one; otherwise null. */
  locationSplit: PlaceGroup[] | null;
  othersHere: number;
}

/** What the phone knows of a set's volumes. */
export interface SetFacts {
  /** The volumes on the shelf. If the family has nothing of the set, all that the phone knows. */
  volumes: Book[];
  missingVolumes: { book: Book; away: AwayReason | null }[];
  /** The volumes on the shelf, if the set itself isn't there; otherwise empty. */
  ownedVolumeIds: ReadonlySet<string>;
  volumeStats: ReadonlyMap<string, VolumeReadState>;
  /** The places of volumes that don't stand with the set. */
  volumePlaces: ReadonlyMap<string, LocationChain>;
}

/** Everything that the phone itself knows of a book. */
export interface BookFacts extends BookPlace, SetFacts {
  book: Book;
  onShelf: boolean;
  /**
   * Whether the book can be taken off the shelf. If only volumes of a set are there, the set must
   * take all of them along. In a gift box, some may belong to other sets, and would stay.
   */
  canLeaveShelf: boolean;
  away: AwayState | null;
  wished: boolean;
  wishRow: WishRow | null;
  scanShot: string | null;
  /** The photo that the family's cover was cut from. */
  savedCoverEdit: SavedCoverEdit | null;
  scannedIsbn: string | null;
  /** The source of an imported list that names this book as read. */
  readBefore: string | null;
  parent: Book | null;
  parentOnShelf: boolean;
  /** How many volumes of `parent` the family has, as far as the phone knows. */
  parentShelf: { held: number; total: number };
  logs: BookLog[];
  /** The readings of the book itself, without those of a set's volumes. */
  ownLogs: BookLog[];
  readStats: BookReadStats;
  notes: FamilyNote[];
  members: FamilyMember[];
  myUserId: string | null;
  kids: readonly Child[];
  child: Child | null;
  planPicked: boolean;
  reactionLogs: ReactionLog[];
  /** The minutes that a new log starts with, for a child who reads alone; otherwise null. */
  initialMinutes: number | null;
  listCount: number;
  familySet: { id: string; title: string } | null;
  shelfSetId: string | null;
  /** The book's number in the set `shelfSetId`. */
  memberNo: number | null;
  followedSetId: string | null;
  hasMembers: boolean;
  setHintDismissed: boolean;
  setHintMenuSeen: boolean;
}

const NO_SET: SetFacts = {
  volumes: [],
  missingVolumes: [],
  ownedVolumeIds: new Set(),
  volumeStats: new Map(),
  volumePlaces: new Map(),
};

async function loadSet(setId: string, onShelf: boolean): Promise<SetFacts> {
  const held = await listVolumes(setId);
  const isHeld = onShelf || held.length > 0;
  const [volumes, missingVolumes, ownPlace] = await Promise.all([
    isHeld ? held : listAllVolumes(setId),
    isHeld ? listMissingVolumes(setId) : [],
    getBookLocation(setId),
  ]);
  const ids = volumes.map(({ id }) => id);
  const [volumeStats, places] = await Promise.all([
    getVolumeReadState([...ids, ...missingVolumes.map(({ book }) => book.id)]),
    getOwnLocations(ids),
  ]);
  return {
    volumes,
    missingVolumes,
    ownedVolumeIds: new Set(onShelf ? [] : held.map(({ id }) => id)),
    volumeStats,
    volumePlaces: new Map([...places].filter(([, { leaf }]) => leaf.id !== ownPlace?.id)),
  };
}

const NOWHERE: BookPlace = {
  location: null,
  locationChain: null,
  locationInherited: false,
  borrowedWithSet: false,
  locationSplit: null,
  othersHere: 0,
};

async function loadPlace(book: Book, onShelf: boolean, set: Promise<SetFacts>): Promise<BookPlace> {
  const groups = book.kind === 'set' && onShelf ? await getSetLocationGroups(book.id) : null;
  if (groups && groups.length > 1) {
    const tree = locationTree(await listLocations());
    const locationSplit = groups.map(({ location, count }) => ({
      name: location?.name ?? null,
      chain: location && tree.chainOf(location),
      count,
    }));
    return { ...NOWHERE, locationSplit };
  }
  const own = groups?.[0]?.location;
  if (groups && !own) return NOWHERE;
  const place = own
    ? { location: own, inherited: false, chain: locationTree(await listLocations()).chainOf(own) }
    : await getEffectiveBookLocation(book.id);
  if (!place) return NOWHERE;
  const volumes = (await set).volumes.map(({ id }) => id);
  return {
    ...NOWHERE,
    location: place.location,
    locationChain: place.chain,
    locationInherited: place.inherited,
    borrowedWithSet: place.location.kind === 'lender' && (await isSetBorrowed(book.id)),
    othersHere: await countBooksAtLocation(place.location.id, book.id, ...volumes),
  };
}

async function loadChild(bookId: string) {
  const child = await getCurrentChild();
  const childId = child?.id ?? null;
  const [planPicked, initialMinutes] = await Promise.all([
    isPlanPicked(bookId, childId),
    soloPlanMinutes(childId),
  ]);
  return { child, planPicked, initialMinutes };
}

/** The set's volumes, at home or not. */
export const allVolumesOf = ({ volumes, missingVolumes }: SetFacts): Book[] => [
  ...volumes,
  ...missingVolumes.map(({ book }) => book),
];

async function loadWish(bookId: string) {
  const rows = await listWishRows(bookId);
  return { wished: rows.some(isWish), wishRow: rows[0] ?? null };
}

async function countParent({ kind, parent_id: setId }: Book) {
  const states = kind === 'volume' && setId ? await listSetShelfState(setId) : [];
  return { held: states.filter(({ state }) => state === 'live').length, total: states.length };
}

/** How many of the family's own lists hold the book or its set. */
async function countLists({ id, kind, parent_id: setId }: Book): Promise<number> {
  const holders = kind === 'volume' && setId ? [id, setId] : [id];
  const lists = await Promise.all(holders.map(listIdsContainingBook));
  return new Set(lists.flatMap((ids) => [...ids])).size;
}

/**
 * Reads everything that the page shows from the phone's own database; null if the phone doesn't
 * know the book. On slow phones each query takes a hundredth of a second, so queries with a known
 * answer are skipped.
 */
export async function loadBook(id: string): Promise<BookFacts | null> {
  const { book, filing } = await allOf({ book: getBook(id), filing: getFiling(id) });
  if (!book) return null;
  const { onShelf, setId: shelfSetId } = filing;
  const set = book.kind === 'set' ? loadSet(id, onShelf) : Promise.resolve(NO_SET);
  const parentId = book.parent_id;
  const mayBeSet = book.kind === 'single' && looksLikeSetTitle(book.title);
  const parts = set.then((known) => allVolumesOf(known).map((volume) => volume.id));
  const [facts, volumes, place, ofChild, wish] = await Promise.all([
    allOf({
      canLeaveShelf: onShelf || set.then(({ ownedVolumeIds }) => allLeaveWith(id, ownedVolumeIds)),
      away: onShelf ? null : getAwayState(id),
      scanShot: isUnidentified(book) ? getScanShot(id) : null,
      savedCoverEdit: book.cover_url ? getSavedCoverEdit(id, book.cover_url) : null,
      scannedIsbn: scannedIsbnForBook(book),
      readBefore: getReadBefore(id),
      parent: parentId ? getBook(parentId) : null,
      parentOnShelf: parentId ? isOnShelf(parentId) : false,
      parentShelf: countParent(book),
      logs: parts.then((volumeIds) => listLogsForBook(id, volumeIds)),
      notes: listFamilyNotes(id),
      members: getCachedMembers(),
      myUserId: getMyUserId(),
      kids: listChildren(),
      listCount: countLists(book),
      familySet: shelfSetId ? getFamilySetOfBook(id) : null,
      shelfSetId,
      memberNo: shelfSetId ? getSetMemberNo(shelfSetId, id) : null,
      followedSetId: shelfSetId || parentId ? getFollowedSetId(id) : null,
      hasMembers: book.kind === 'set' && hasSetMembers(id),
      setHintDismissed: mayBeSet && isSetHintDismissed(id),
      setHintMenuSeen: mayBeSet && isSetHintMenuSeen(id),
    }),
    set,
    loadPlace(book, onShelf, set),
    loadChild(id),
    loadWish(id),
  ]);
  const ownLogs = facts.logs.filter((log) => log.book_id === id);
  return {
    book,
    onShelf,
    ...facts,
    ...volumes,
    ...place,
    ...ofChild,
    ...wish,
    ownLogs,
    readStats: statsOfLogs(facts.logs),
    reactionLogs: reactionsIn(ownLogs, ofChild.child?.id ?? null),
  };
}
