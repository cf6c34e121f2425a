/*
 * Gathers the Chinese texts of the separate string modules into the single object `zh`. Each
 * import drops the `Zh` ending, so the shorthand properties below get keys that don't name a
 * language. Most groups sit under their own key, while four book groups are spread, which puts
 * their entries directly on `zh`. Nothing is computed or copied in depth here: the nested groups
 * are the very objects that their modules export. A new group needs two steps, an import under its
 * short name and a line in the object.
 */
import {
  accountPageZh as accountPage,
  sessionsPageZh as sessionsPage,
  deactivatePageZh as deactivatePage,
} from './account';
import { exportPageZh as exportPage, importPageZh as importPage } from './moving-books';
import {
  faqPageZh as faqPage,
  aboutPageZh as aboutPage,
  messagesZh as messages,
  languagePageZh as languagePage,
  syncPageZh as syncPage,
} from './help';
import { settingsPageZh as settingsPage } from './settings-page';
import { familyPageZh as familyPage } from './family-page';
import { lenderShelfZh as lenderShelf } from './lenders';
import {
  locationEditorZh as locationEditor,
  locationsPageZh as locationsPage,
  shelfSpotsZh as shelfSpots,
} from './places';
import {
  listingSheetZh as listingSheet,
  volumeSheetZh as volumeSheet,
  volumeReportZh as volumeReport,
} from './volumes';
import { setIsbnZh as setIsbn } from './set-isbn';
import { pageEvidenceZh as pageEvidence } from './page-photos';
import { coverCropZh as coverCrop, coverWrongZh as coverWrong } from './cover-photos';
import {
  familySetZh as familySet,
  setVolFiltersZh as setVolFilters,
  setHintZh as setHint,
} from './family-sets';
import { scanZh as scan } from './scan';
import { lookupZh as lookup, nameScanZh as nameScan } from './lookup';
import { shelfBatchZh as shelfBatch, awayBatchZh as awayBatch } from './shelf-batch';
import { webSearchZh as webSearch } from './web-search';
import { homeZh as home } from './home';
import { shelfViewZh as shelfView } from './shelf-view';
import {
  shelfAskZh as shelfAsk,
  setPhotoZh as setPhoto,
  seriesShelfZh as seriesShelf,
  setShelfZh as setShelf,
} from './shelf-asks';
import { analyticsZh as analytics } from './analytics';
import {
  notifyChannelZh as notifyChannel,
  reminderZh as reminder,
  analysisWatchZh as analysisWatch,
  coverUploadZh as coverUpload,
} from './background-work';
import {
  notAnalyzedCardZh as notAnalyzedCard,
  adultCardZh as adultCard,
  seriesCardZh as seriesCard,
  locScopeZh as locScope,
  ageRealZh as ageReal,
  readPageZh as readPage,
  myCopyZh as myCopy,
} from './book-cards';
import { bookHomeZh as bookHome, notesZh as notes } from './book-home';
import { bookListsZh as bookLists } from './book-lists';
import { bookPageZh as bookPage } from './book-page';
import { bookReadingZh as bookReading } from './book-reading';
import { bookShelfZh as bookShelf } from './book-shelf';
import {
  langBadgeZh as langBadge,
  abilityLabelsZh as abilityLabels,
  abilityDescriptionsZh as abilityDescriptions,
  genresZh as genres,
  genresShortZh as genresShort,
} from './book-vocabulary';
import { bookVolumesZh as bookVolumes } from './book-volumes';
import { byHandZh as byHand } from './by-hand';
import { capsuleZh as capsule } from './capsule';
import { commonZh as common, tabsZh as tabs, brandZh as brand } from './common';
import { consentZh as consent } from './consent';
import {
  contentNotesZh as contentNotes,
  contentTagsZh as contentTags,
  contentTagDescZh as contentTagDesc,
  contentHowZh as contentHow,
  contentScopeZh as contentScope,
} from './content-notes';
import { contribZh as contrib } from './contrib';
import { contribBadgesZh as contribBadges } from './contrib-badges';
import { coreadZh as coread } from './coread';
import { errorsZh as errors, aiErrorsZh as aiErrors, quotaZh as quota } from './errors';
import {
  welcomeZh as welcome,
  dateWheelZh as dateWheel,
  kidEntryZh as kidEntry,
} from './first-run';
import { guestZh as guest } from './guest';
import { lanesZh as lanes } from './lanes';
import { loginPageZh as loginPage } from './login-page';
import { logsPageZh as logsPage } from './logs-page';
import { milestonesZh as milestones } from './milestones';
import { monthReportZh as monthReport } from './month-report';
import { noLibraryZh as noLibrary } from './no-library';
import { planPageZh as planPage } from './plan-page';
import {
  reactionZh as reaction,
  reactionTagsZh as reactionTags,
  reactionTagsChildZh as reactionTagsChild,
  feelZh as feel,
} from './reaction';
import { reportModalZh as reportModal } from './report-modal';
import {
  reportOutboxZh as reportOutbox,
  reportsPageZh as reportsPage,
  feedbackSheetZh as feedbackSheet,
  listReportZh as listReport,
} from './reports';
import { serverErrorsZh as serverErrors } from './server-errors';
import {
  weekShareZh as weekShare,
  bookShareZh as bookShare,
  openBookZh as openBook,
} from './sharing';
import { statementZh as statement } from './statement';
import { wishReviewZh as wishReview } from './wish-review';
import { wishlistPageZh as wishlistPage } from './wishlist-page';

/**
 * The order matters at the top. Where two spread groups have a key in common, the later one wins,
 * and a named group further down replaces a spread entry of the same name; neither has to raise a
 * compile error. So an entry added to `bookPage`, `bookReading`, `bookShelf` or `bookVolumes`
 * needs a name that is free in the other three and among the keys listed here. An entry in a named
 * group, such as `title` in `shelfAsk` and in `setShelf`, can't clash, because it is reached
 * through its group. Renaming an import alias also renames the key that callers read.
 */
export const zh = {
  ...bookPage,
  ...bookReading,
  ...bookShelf,
  ...bookVolumes,
  common,
  tabs,
  brand,
  notAnalyzedCard,
  adultCard,
  seriesCard,
  locScope,
  ageReal,
  bookHome,
  notes,
  readPage,
  myCopy,
  langBadge,
  abilityLabels,
  abilityDescriptions,
  contentNotes,
  contentTags,
  contentTagDesc,
  contentHow,
  contentScope,
  genres,
  genresShort,
  contrib,
  reportModal,
  reportOutbox,
  reportsPage,
  feedbackSheet,
  listReport,
  errors,
  serverErrors,
  aiErrors,
  quota,
  capsule,
  notifyChannel,
  reminder,
  analysisWatch,
  coverUpload,
  loginPage,
  guest,
  welcome,
  dateWheel,
  kidEntry,
  consent,
  noLibrary,
  planPage,
  wishReview,
  wishlistPage,
  bookLists,
  lanes,
  coread,
  reaction,
  reactionTags,
  reactionTagsChild,
  feel,
  logsPage,
  analytics,
  monthReport,
  weekShare,
  bookShare,
  openBook,
  statement,
  milestones,
  contribBadges,
  shelfAsk,
  setPhoto,
  seriesShelf,
  setShelf,
  shelfView,
  home,
  webSearch,
  shelfBatch,
  awayBatch,
  lookup,
  nameScan,
  scan,
  byHand,
  familySet,
  setVolFilters,
  setHint,
  coverCrop,
  coverWrong,
  pageEvidence,
  setIsbn,
  listingSheet,
  volumeSheet,
  volumeReport,
  locationEditor,
  locationsPage,
  shelfSpots,
  lenderShelf,
  familyPage,
  settingsPage,
  faqPage,
  aboutPage,
  messages,
  languagePage,
  syncPage,
  exportPage,
  importPage,
  accountPage,
  sessionsPage,
  deactivatePage,
};
