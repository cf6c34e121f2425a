import { analyticsEn as analytics } from './analytics';
import { bookListsEn as bookLists } from './book-lists';
import { consentEn as consent } from './consent';
import { contribBadgesEn as contribBadges } from './contrib-badges';
import { coreadEn as coread } from './coread';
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
import { planPageEn as planPage } from './plan-page';
import {
  reactionEn as reaction,
  reactionTagsEn as reactionTags,
  reactionTagsChildEn as reactionTagsChild,
  feelEn as feel,
} from './reaction';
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

export const en: Texts<typeof zh> = {
  loginPage,
  guest,
  welcome,
  dateWheel,
  kidEntry,
  consent,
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
};
