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

/** What the service answers about the book where that decides on an offer. */
export interface BookAnswers {
  offShelfEvidenceOk: boolean;
  noIsbnEvidenceOk: boolean;
  /** Whether the catalogue takes the book for a set. */
  setHint: SetHint | null;
  volumeReport: VolumeReport | null;
  reloadVolumeReport: () => void;
}

/** What only some services do for real books. */
export interface ServiceOffers {
  evaluates: boolean;
  /** Photographed covers and pages; lists of volumes are read everywhere. */
  readsPhotos: boolean;
}

/** A book that may be a set by its title, to whom that matters. */
export const mayBeSet = ({ book, onShelf }: BookFacts, access: AccessRecord): boolean =>
  book.kind === 'single' && onShelf && isGrownUp(access) && looksLikeSetTitle(book.title);

/** Nobody has to be asked any more whether the book is a set. */
export const isSetSettled = ({ setHint, setHintDismissed }: BookFacts & BookAnswers): boolean =>
  setHintDismissed || !!setHint?.suppressed || !!setHint?.voted;

interface Known extends BookFacts, RemoteFacts, BookWork, BookAnswers, ServiceOffers {
  access: AccessRecord;
}

/** What follows from all that is known; only what more than one part of the page asks for. */
export function flagsOf(known: Known) {
  const { book, access } = known;
  const unidentified = isUnidentified(book);
  return {
    unidentified,
    /** Nobody is looking for its name. */
    unidentifiedIdle: unidentified && book.ai_status !== 'pending',
    analyzing: known.enriching || book.ai_status === 'pending',
    /** The way to split a set that is filed as one book has moved to the menu. */
    menuDot: mayBeSet(known, access) && isSetSettled(known) && !known.setHintMenuSeen,
    ...shelfFlags(known),
    ...numberFlags(known),
    ...reportFlags(known),
    ...volumeFlags(known),
    ...coverFlags(known),
  };
}

const isHeld = ({ onShelf, ownedVolumeIds }: Known) => onShelf || ownedVolumeIds.size > 0;

/** How much of it the family has. */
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

/** Whose number the book carries, for those who may say that it is another's. */
function numberFlags({ book: { kind, isbn }, scannedIsbn, access }: Known) {
  const isOwn = isGrownUp(access);
  return {
    isbnSingle: isOwn && kind === 'single' && !!isbn,
    isbnSet: isOwn && kind === 'set' && !!isbn,
    /** Its number is known from the family's copy alone. */
    scannedSingle: isOwn && kind === 'single' && !isbn && !!scannedIsbn,
  };
}

/** What may be told or shown to the catalogue. */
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

/** Whether a set's list of volumes is the catalogue's, or for its families to complete. */
function volumeFlags(known: Known) {
  const { book, onShelf, hasMembers, access } = known;
  const isOwn = isGrownUp(access) && book.kind === 'set';
  const isCatalogues = book.meta_source === 'catalog';
  const { length } = allVolumesOf(known);
  /** The title counts more than are known. */
  const lacksVolumes =
    !hasMembers && (length === 1 || (setSizeFromTitle(book.title) ?? 0) > length);
  return {
    lacksVolumes,
    canReportVolumes: isOwn && onShelf && isCatalogues,
    canAddVolume: isOwn && (isCatalogues ? onShelf && lacksVolumes : isHeld(known)),
  };
}

/** Whose cover the book shows, and what may be done about it. */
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
