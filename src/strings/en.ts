/*
 * Gathers the English text groups from their modules into the single object `en`. Each import
 * drops the `En` suffix, because the shorthand properties below turn the local name straight into
 * the key: `homeEn as home` becomes `en.home`. Importing it without the alias would produce a key
 * that the Chinese table does not have. A new group therefore takes three steps: an aliased
 * import, an entry in the object, and a counterpart of the same name in `zh`. No text is written
 * or changed on the way; wording belongs in the individual modules.
 */
import {
  accountPageEn as accountPage,
  sessionsPageEn as sessionsPage,
  deactivatePageEn as deactivatePage,
} from './account';
import { exportPageEn as exportPage, importPageEn as importPage } from './moving-books';
import {
  faqPageEn as faqPage,
  aboutPageEn as aboutPage,
  messagesEn as messages,
  languagePageEn as languagePage,
  syncPageEn as syncPage,
} from './help';
import { settingsPageEn as settingsPage } from './settings-page';
import { familyPageEn as familyPage } from './family-page';
import { lenderShelfEn as lenderShelf } from './lenders';
import {
  locationEditorEn as locationEditor,
  locationsPageEn as locationsPage,
  shelfSpotsEn as shelfSpots,
} from './places';
import {
  listingSheetEn as listingSheet,
  volumeSheetEn as volumeSheet,
  volumeReportEn as volumeReport,
} from './volumes';
import { setIsbnEn as setIsbn } from './set-isbn';
import { pageEvidenceEn as pageEvidence } from './page-photos';
import { coverCropEn as coverCrop, coverWrongEn as coverWrong } from './cover-photos';
import {
  familySetEn as familySet,
  setVolFiltersEn as setVolFilters,
  setHintEn as setHint,
} from './family-sets';
import { scanEn as scan } from './scan';
import { lookupEn as lookup, nameScanEn as nameScan } from './lookup';
import { shelfBatchEn as shelfBatch, awayBatchEn as awayBatch } from './shelf-batch';
import { webSearchEn as webSearch } from './web-search';
import { homeEn as home } from './home';
import { shelfViewEn as shelfView } from './shelf-view';
import {
  shelfAskEn as shelfAsk,
  setPhotoEn as setPhoto,
  seriesShelfEn as seriesShelf,
  setShelfEn as setShelf,
} from './shelf-asks';
import { analyticsEn as analytics } from './analytics';
import {
  notifyChannelEn as notifyChannel,
  reminderEn as reminder,
  analysisWatchEn as analysisWatch,
  coverUploadEn as coverUpload,
} from './background-work';
import {
  notAnalyzedCardEn as notAnalyzedCard,
  adultCardEn as adultCard,
  seriesCardEn as seriesCard,
  locScopeEn as locScope,
  ageRealEn as ageReal,
  readPageEn as readPage,
  myCopyEn as myCopy,
} from './book-cards';
import { bookHomeEn as bookHome, notesEn as notes } from './book-home';
import { bookListsEn as bookLists } from './book-lists';
import { bookPageEn as bookPage } from './book-page';
import { bookReadingEn as bookReading } from './book-reading';
import { bookShelfEn as bookShelf } from './book-shelf';
import {
  langBadgeEn as langBadge,
  abilityLabelsEn as abilityLabels,
  abilityDescriptionsEn as abilityDescriptions,
  genresEn as genres,
  genresShortEn as genresShort,
} from './book-vocabulary';
import { bookVolumesEn as bookVolumes } from './book-volumes';
import { byHandEn as byHand } from './by-hand';
import { capsuleEn as capsule } from './capsule';
import { commonEn as common, tabsEn as tabs, brandEn as brand } from './common';
import { consentEn as consent } from './consent';
import {
  contentNotesEn as contentNotes,
  contentTagsEn as contentTags,
  contentTagDescEn as contentTagDesc,
  contentHowEn as contentHow,
  contentScopeEn as contentScope,
} from './content-notes';
import { contribEn as contrib } from './contrib';
import { contribBadgesEn as contribBadges } from './contrib-badges';
import { coreadEn as coread } from './coread';
import { errorsEn as errors, aiErrorsEn as aiErrors, quotaEn as quota } from './errors';
import {
  welcomeEn as welcome,
  dateWheelEn as dateWheel,
  kidEntryEn as kidEntry,
} from './first-run';
import { guestEn as guest } from './guest';
import { lanesEn as lanes } from './lanes';
import { loginPageEn as loginPage } from './login-page';
import { logsPageEn as logsPage } from './logs-page';
import { milestonesEn as milestones } from './milestones';
import { monthReportEn as monthReport } from './month-report';
import { noLibraryEn as noLibrary } from './no-library';
import { planPageEn as planPage } from './plan-page';
import {
  reactionEn as reaction,
  reactionTagsEn as reactionTags,
  reactionTagsChildEn as reactionTagsChild,
  feelEn as feel,
} from './reaction';
import { reportModalEn as reportModal } from './report-modal';
import {
  reportOutboxEn as reportOutbox,
  reportsPageEn as reportsPage,
  feedbackSheetEn as feedbackSheet,
  listReportEn as listReport,
} from './reports';
import { serverErrorsEn as serverErrors } from './server-errors';
import {
  weekShareEn as weekShare,
  bookShareEn as bookShare,
  openBookEn as openBook,
} from './sharing';
import { statementEn as statement } from './statement';
import { wishReviewEn as wishReview } from './wish-review';
import { wishlistPageEn as wishlistPage } from './wishlist-page';
import { type Texts } from './texts';
import { type zh } from './zh';

/**
 * Four groups are spread, so their entries sit at the top level: `badgePending` from the book page
 * is `en.badgePending`, while the entries of `common` are reached through `en.common`. The spreads
 * share one namespace with the group names. If two of them define the same key, the later spread
 * wins, and a group listed below replaces a spread key of its own name, such as `home` or `notes`.
 * Keys in those four modules must therefore differ from one another and from the group names.
 * Apart from such clashes the order of the entries has no effect. The type comes from the Chinese
 * object, which `en` has to match in shape.
 */
export const en: Texts<typeof zh> = {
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
