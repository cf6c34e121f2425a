import { analyticsZh as analytics } from './analytics';
import { bookListsZh as bookLists } from './book-lists';
import { consentZh as consent } from './consent';
import { contribBadgesZh as contribBadges } from './contrib-badges';
import { coreadZh as coread } from './coread';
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
import { planPageZh as planPage } from './plan-page';
import {
  reactionZh as reaction,
  reactionTagsZh as reactionTags,
  reactionTagsChildZh as reactionTagsChild,
  feelZh as feel,
} from './reaction';
import {
  weekShareZh as weekShare,
  bookShareZh as bookShare,
  openBookZh as openBook,
} from './sharing';
import { statementZh as statement } from './statement';
import { wishReviewZh as wishReview } from './wish-review';
import { wishlistPageZh as wishlistPage } from './wishlist-page';

export const zh = {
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
