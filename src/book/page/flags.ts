import { type AccessRecord } from '@/api/access';
import { type SetHint, type VolumeReport } from '@/api/catalogue-sets';
import {
  isPlaceholderVolume,
  isUnidentified,
  looksLikeSetTitle,
  setSizeFromTitle,
} from '@/lib/book-title';
import { buysOtherEdition, primaryBuyUrl } from '@/plan/affiliate';

import { isDisputableCoverUrl, isPhotoCoverUrl } from '../cover/cover-urls';
import { allVolumesOf, type BookFacts } from './load-book';
import { type BookParams } from './params';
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

/** A book that may be a set by its title, to whom that matters. */
export const mayBeSet = ({ book, onShelf }: BookFacts, access: AccessRecord): boolean =>
  book.kind === 'single' &&
  onShelf &&
  !access.isChild &&
  !access.pending &&
  looksLikeSetTitle(book.title);

interface Known extends BookFacts, RemoteFacts, BookWork, BookAnswers {
  access: AccessRecord;
  params: BookParams;
}

/** What follows from all that is known; more than one part of the page asks for these. */
export function flagsOf(known: Known) {
  const { book, onShelf, access, volumes, wished, setRefs, shelfSetId } = known;
  const { perms, pending, isChild, isGuest } = access;
  const isOwn = !isChild && !pending;
  const unidentified = isUnidentified(book);
  const isSet = book.kind === 'set';
  const held = onShelf || (isSet && known.ownedVolumeIds.size > 0);
  const hasBookCode = isBookCode(book.isbn);
  const looksLikeSet = mayBeSet(known, access);
  const allVolumes = allVolumesOf(known);
  const { setHint, setHintDismissed } = known;
  const isSettled = !!setHint?.suppressed || !!setHint?.voted;

  return {
    ...coverFlags(known),
    unidentified,
    /** Nobody is looking for its name. */
    unidentifiedIdle: unidentified && book.ai_status !== 'pending',
    held,
    analyzing: known.enriching || book.ai_status === 'pending',
    allVolumes,
    setHasVolumes: isSet && volumes.length > 0,
    canShelve: !unidentified && !held && !pending && perms.inventory,
    canUnshelve: known.canLeaveShelf && !pending && perms.inventory,
    canReport: !isChild && (onShelf || wished || known.logs.length > 0),
    canComplain: isOwn && !isGuest,
    canPageEvidence:
      isOwn &&
      !isGuest &&
      !unidentified &&
      book.audience !== 'restricted' &&
      !isPlaceholderVolume(book) &&
      (hasBookCode ||
        book.kind === 'volume' ||
        (book.kind === 'single' && !book.isbn && known.noIsbnEvidenceOk)),
    canIdentifyByPages:
      hasBookCode &&
      (onShelf || (unidentified && !isGuest && !isChild && known.offShelfEvidenceOk)),
    canCatalogShots: onShelf && hasBookCode && isOwn && !known.hasMembers && book.kind !== 'volume',
    /** The title counts more volumes than are known. */
    canAddVolume:
      isSet &&
      !known.hasMembers &&
      ((setSizeFromTitle(book.title) ?? 0) > allVolumes.length || allVolumes.length === 1),
    canReportVolumes: isSet && onShelf && isOwn,
    isbnSingle: book.kind === 'single' && !!book.isbn && isOwn,
    isbnSet: isSet && !!book.isbn && isOwn,
    /** Its number is known from the family's copy alone. */
    scannedSingle: book.kind === 'single' && !book.isbn && !!known.scannedIsbn && isOwn,
    wishReviewDue: isOwn && access.isManager && known.wishRow?.review_status === 'pending',
    showSetHint:
      looksLikeSet &&
      !setHintDismissed &&
      !!setHint &&
      !isSettled &&
      !known.catalogProposal &&
      !known.aiSplit.proposal &&
      !known.aiSplit.busy &&
      !known.catalogReading,
    /** The way to split a set that is filed as one book has moved to the menu. */
    menuDot: looksLikeSet && !known.setHintMenuSeen && (setHintDismissed || isSettled),
    /** Where to buy a wished book that isn't at home in any edition. */
    buyUrl:
      wished && !onShelf && isOwn && !known.editions.some((edition) => edition.on_shelf)
        ? primaryBuyUrl(book.buy_links)
        : null,
    buysOther: buysOtherEdition(book.buy_links),
    /** A scan led here, and may have meant another book. */
    showNotThis: !!known.params.scanned && !unidentified,
    shelfSetRef: setRefs.find(({ id }) => id === shelfSetId) ?? null,
    parentTally: {
      held: known.parentShelf.held,
      total: Math.max(known.parentTotal, known.parentShelf.total),
    },
  };
}

/** Whose cover the book shows, and what may be done about it. */
export function coverFlags(known: Known) {
  const { book, parent, onShelf, away, access, savedCoverEdit, contributors } = known;
  const isOwn = !access.isChild && !access.pending && book.audience !== 'restricted';
  const coverInherited =
    book.kind === 'volume' &&
    !!book.cover_url &&
    !book.has_family_cover &&
    !parent?.has_family_cover &&
    book.cover_url === parent?.cover_url;
  const isShared = !!contributors?.mine.some(({ kind }) => kind === 'cover_shared');
  const isDisputable = !coverInherited && isDisputableCoverUrl(book.cover_url);
  const wasHere = onShelf || !!away;
  return {
    coverInherited,
    hasOwnCover: !!book.cover_url && !coverInherited,
    canEditCover:
      isOwn &&
      !!book.cover_url &&
      (book.has_family_cover || !!savedCoverEdit || isPhotoCoverUrl(book.cover_url) || isShared),
    coverDisputedOffShelf: isDisputable && !wasHere,
    canReportCover: isOwn && isDisputable && wasHere && !book.has_family_cover,
  };
}

export type BookFlags = ReturnType<typeof flagsOf>;
