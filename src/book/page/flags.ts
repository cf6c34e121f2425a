import { type AccessRecord, isGrownUp } from '@/api/access';
import { type SetHint, type VolumeReport } from '@/api/catalogue-sets';
import {
  isPlaceholderVolume,
  isUnidentified,
  looksLikeSetTitle,
  setSizeFromTitle,
} from '@/lib/book-title';

import { isDisputableCoverUrl, isPhotoCoverUrl } from '../cover/cover-urls';
import { allVolumesOf, type BookFacts } from './load-book';
import { type RemoteFacts } from './remote-facts';
import { type BookWork } from './use-work';

/** Barcodes of books and magazines. */
export const isBookCode = (isbn: string | null): boolean => /^97[789]/.test(isbn ?? '');

/** Answers of the service that decide what the page offers. */
export interface BookAnswers {
  offShelfEvidenceOk: boolean;
  noIsbnEvidenceOk: boolean;
  /** Whether this family, or enough families, have said that the book is no set. */
  setHint: SetHint | null;
  volumeReport: VolumeReport | null;
  reloadVolumeReport: () => void;
}

/** Not every service can do these things. The page offers only what the family's service can do. */
export interface ServiceOffers {
  evaluates: boolean;
  /** Reads photographed covers and pages. Every service reads photographed lists of volumes. */
  readsPhotos: boolean;
}

/**
 * Whether the title of a single book on the shelf sounds like a set. False for children: only
 * grown-ups are asked about it.
 */
export const mayBeSet = ({ book, onShelf }: BookFacts, access: AccessRecord): boolean =>
  book.kind === 'single' && onShelf && isGrownUp(access) && looksLikeSetTitle(book.title);

/** Nobody has to be asked any more whether the book is a set. */
export const isSetSettled = ({ setHint, setHintDismissed }: BookFacts & BookAnswers): boolean =>
  setHintDismissed || !!setHint?.suppressed || !!setHint?.voted;

interface Known extends BookFacts, RemoteFacts, BookWork, BookAnswers, ServiceOffers {
  access: AccessRecord;
}

/** What follows from the page's state. Only what several parts of the page need belongs here. */
export function flagsOf(known: Known) {
  const { book, access } = known;
  const unidentified = isUnidentified(book);
  return {
    unidentified,
    /** The book has no name yet, and the service isn't looking for one. */
    unidentifiedIdle: unidentified && book.ai_status !== 'pending',
    analyzing: known.enriching || book.ai_status === 'pending',
    /**
     * Marks the menu with a dot: it has the action that splits the book into volumes, and the card
     * that offered this has gone.
     */
    menuDot: mayBeSet(known, access) && isSetSettled(known) && !known.setHintMenuSeen,
    ...shelfFlags(known),
    ...numberFlags(known),
    ...reportFlags(known),
    ...volumeFlags(known),
    ...coverFlags(known),
  };
}

const isHeld = ({ onShelf, ownedVolumeIds }: Known) => onShelf || ownedVolumeIds.size > 0;

/** How much of the book or set the family has, and whether it can join or leave the shelf. */
function shelfFlags(known: Known) {
  const { book, volumes, setRefs, shelfSetId, parentShelf, parentTotal, access } = known;
  const held = isHeld(known);
  return {
    held,
    canShelve: !held && !isUnidentified(book) && access.perms.inventory,
    canUnshelve: known.canLeaveShelf && access.perms.inventory,
    allVolumes: allVolumesOf(known),
    setHasVolumes: volumes.length > 0,
    shelfSetRef: setRefs.find(({ id }) => id === shelfSetId) ?? null,
    parentTally: { held: parentShelf.held, total: Math.max(parentTotal, parentShelf.total) },
  };
}

/** Whether the user may say that the book's ISBN is that of a whole set, or of one volume. */
function numberFlags({ book: { kind, isbn }, scannedIsbn, access }: Known) {
  const isOwn = isGrownUp(access);
  return {
    isbnSingle: isOwn && kind === 'single' && !!isbn,
    isbnSet: isOwn && kind === 'set' && !!isbn,
    /** The catalogue has no ISBN for the book, but one is known from the family's own copy. */
    scannedSingle: isOwn && kind === 'single' && !isbn && !!scannedIsbn,
  };
}

/** What the user may report to the catalogue, in words or with photos. */
function reportFlags(known: Known) {
  const { book, onShelf, access } = known;
  const isOwn = isGrownUp(access);
  const isMember = isOwn && !access.isGuest;
  const isEvaluable =
    !isUnidentified(book) && !isPlaceholderVolume(book) && book.audience !== 'restricted';
  const hasBookCode = isBookCode(book.isbn);
  return {
    canReport: !access.isChild && (onShelf || known.wished || known.logs.length > 0),
    canComplain: isMember,
    canPageEvidence:
      known.readsPhotos &&
      isMember &&
      isEvaluable &&
      (hasBookCode || book.kind === 'volume' || known.noIsbnEvidenceOk),
    canCatalogShots: isOwn && onShelf && hasBookCode && !known.hasMembers && book.kind !== 'volume',
  };
}

/** Whether the user may report mistakes in a set's list of volumes, or add volumes to it. */
function volumeFlags(known: Known) {
  const { book, onShelf, hasMembers, access } = known;
  const isOwn = isGrownUp(access) && book.kind === 'set';
  const isCatalogues = book.meta_source === 'catalog';
  const { length } = allVolumesOf(known);
  /** The set has more volumes than are known: its title says so, or only one is known. */
  const lacksVolumes =
    !hasMembers && (length === 1 || (setSizeFromTitle(book.title) ?? 0) > length);
  return {
    lacksVolumes,
    canReportVolumes: isOwn && onShelf && isCatalogues,
    canAddVolume: isOwn && (isCatalogues ? onShelf && lacksVolumes : isHeld(known)),
  };
}

/** Whose cover the book shows, and what the user may do about it. */
function coverFlags(known: Known) {
  const { book, parent, onShelf, away, access, savedCoverEdit, contributors } = known;
  const { cover_url: url, has_family_cover: isFamilyCover } = book;
  const isOwn = isGrownUp(access) && book.audience !== 'restricted';
  const isSetCover =
    book.kind === 'volume' &&
    url === parent?.cover_url &&
    !isFamilyCover &&
    !parent?.has_family_cover;
  const hasOwnCover = !!url && !isSetCover;
  const isShared = !!contributors?.mine.some(({ kind }) => kind === 'cover_shared');
  return {
    hasOwnCover,
    canEditCover:
      isOwn && !!url && (isFamilyCover || !!savedCoverEdit || isPhotoCoverUrl(url) || isShared),
    canReportCover:
      isOwn && hasOwnCover && isDisputableCoverUrl(url) && !isFamilyCover && (onShelf || !!away),
  };
}

export type BookFlags = ReturnType<typeof flagsOf>;
