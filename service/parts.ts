/*
 * Puts the whole service together from one list, in which each entry brings its routes, its
 * tables, its endings or a mix of these. When the module loads, the list is folded into two
 * values: one SQL text and one lookup of endings. Routes aren't folded, because they are functions
 * that first need the callers and a service, so they are reached through the list itself. A new
 * feature takes effect here by its entry in the list; importing its module alone adds nothing to
 * either value.
 */
import { CLOSED_ACCOUNT_ENDINGS } from './account/closed-accounts';
import { meRoutes } from './account/me';
import { ACCOUNT_SCHEMA } from './account/schema';
import { securityRoutes } from './account/security';
import { signInRoutes } from './account/sign-in';
import { boxRoutes } from './books/sets/boxes';
import { BOOKS_SCHEMA } from './books/catalogue';
import { catalogueRoutes } from './books/catalogue-routes';
import { CORRECTION_ENDINGS } from './books/reports/corrections';
import { COVER_ENDINGS, coverRoutes } from './books/photos/cover-jobs';
import { coverSampleRoutes } from './books/photos/cover-samples';
import { demoRoutes } from './books/demo';
import { EVALUATIONS_SCHEMA } from './books/evaluation/asked-for';
import { UNEVALUATED_SCHEMA } from './books/evaluation/evaluate-books';
import { OLDER_SERIES_SCHEMA } from './books/evaluation/older-series';
import { EVALUATION_ENDINGS } from './books/evaluation/evaluation';
import { IDENTIFY_ENDINGS } from './books/identify/identify';
import { identifyRoutes } from './books/identify/identify-routes';
import { scanRoutes } from './books/identify/scan-routes';
import { CONTRIBUTIONS_SCHEMA } from './books/ledger';
import { OUTSIDE_BOOKS_SCHEMA } from './books/outside/outside-books';
import { correctionRoutes } from './books/reports/correction-routes';
import { ownCoverRoutes } from './books/reports/own-covers';
import { COVER_SAMPLES_SCHEMA } from './books/photos/keep-cover';
import { PAGE_ENDINGS, pageEvidenceRoutes } from './books/photos/page-evidence';
import { PHOTO_JOBS_SCHEMA, WAITING_PHOTO_ENDINGS } from './books/photos/photo-jobs';
import { REPORTS_SCHEMA } from './books/reports/report-rows';
import { reportRoutes } from './books/reports/reports';
import { REVIEW_ENDINGS } from './books/reports/review';
import { searchRoutes } from './books/search/search-routes';
import { SET_HINTS_SCHEMA, setHintRoutes } from './books/sets/set-hints';
import { SET_CASE_ENDINGS, SET_CASES_SCHEMA } from './books/sets/set-cases';
import { setIsbnRoutes } from './books/sets/set-isbns';
import { SET_PHOTO_ENDINGS, setPhotoRoutes } from './books/photos/set-photos';
import { shelfRoutes } from './books/shelf-routes';
import { SUPPLEMENT_ENDINGS, supplementRoutes } from './books/reports/supplements';
import {
  VOLUME_REPORT_ENDINGS,
  VOLUME_REPORTS_SCHEMA,
  volumeReportRoutes,
} from './books/sets/volume-reports';
import { contentRoutes, CONTENT_SCHEMA } from './content/routes';
import { BADGES_SCHEMA } from './contributions/badges';
import { contributionRoutes } from './contributions/routes';
import { ATTEMPTS_SCHEMA } from './core/attempts';
import { type Callers } from './core/callers';
import { type Endings, LATER_SCHEMA } from './core/later';
import { LEFT_PHOTO_ENDINGS } from './core/leave-photo';
import { NEWS_SCHEMA } from './core/news';
import { photoRoutes, PHOTOS_SCHEMA } from './core/photos';
import { ROWS_SCHEMA } from './core/rows';
import { type Service } from './core/service';
import { SETTINGS_SCHEMA } from './core/signature';
import { exportRoutes, EXPORTS_SCHEMA } from './export/routes';
import { childDeviceRoutes } from './family/child-devices';
import { pictureRoutes } from './family/picture-routes';
import { familyRoutes } from './family/routes';
import { importRoutes, IMPORTS_SCHEMA } from './imports/routes';
import { IMPORT_ENDINGS } from './imports/rows';
import { mergingRoutes } from './merging/routes';
import { planRoutes } from './plans/routes';
import { statementRoutes, STATEMENTS_SCHEMA } from './statements/routes';
import { DECOR_SCHEMA, homeDecorRoutes } from './sync/home-decor';
import { PUSH_SCHEMA } from './sync/pushes';
import { syncRoutes } from './sync/routes';
import { legalRoutes } from './web/legal';
import { wordRoutes } from './words/routes';
import { WORDS_SCHEMA } from './words/shared-words';

/**
 * Every field is optional, because few features need all three. The first entry has tables and
 * endings but no routes, `signInRoutes` stands alone, and `photoRoutes` comes with both others.
 * Code that goes through the list must therefore expect each field to be undefined.
 */
type Part = {
  /**
   * Registers the part's handlers on the callers that it is given and returns nothing. A part
   * takes just the callers it needs: `mergingRoutes`, for one, picks out `owner` and registers
   * both of its handlers there.
   */
  routes?: (to: Callers, service: Service) => void;
  /**
   * SQL that is joined to that of the other parts as it stands. A part with several pieces adds
   * them up itself, and they run together in the order of that sum, so each piece has to end its
   * last statement on its own.
   */
  schema?: string;
  /** The functions that complete this part's slow work, such as reading a photo. */
  endings?: Endings;
};

/** Everything that the service can do. */
export const PARTS: Part[] = [
  { schema: ACCOUNT_SCHEMA, endings: CLOSED_ACCOUNT_ENDINGS },
  { schema: SETTINGS_SCHEMA + ATTEMPTS_SCHEMA + NEWS_SCHEMA + LATER_SCHEMA },
  { routes: signInRoutes },
  { routes: securityRoutes },
  { routes: meRoutes },
  { routes: familyRoutes },
  { routes: pictureRoutes },
  { routes: mergingRoutes },
  { routes: childDeviceRoutes },
  { routes: photoRoutes, schema: PHOTOS_SCHEMA, endings: LEFT_PHOTO_ENDINGS },
  { routes: syncRoutes, schema: ROWS_SCHEMA + PUSH_SCHEMA },
  { routes: homeDecorRoutes, schema: DECOR_SCHEMA },
  { routes: catalogueRoutes, schema: BOOKS_SCHEMA },
  { routes: boxRoutes },
  { routes: searchRoutes },
  { routes: shelfRoutes },
  { routes: scanRoutes },
  { routes: ownCoverRoutes },
  { routes: setHintRoutes, schema: SET_HINTS_SCHEMA },
  { routes: setIsbnRoutes, schema: SET_CASES_SCHEMA, endings: SET_CASE_ENDINGS },
  {
    routes: volumeReportRoutes,
    schema: VOLUME_REPORTS_SCHEMA,
    endings: VOLUME_REPORT_ENDINGS,
  },
  { routes: supplementRoutes, endings: SUPPLEMENT_ENDINGS },
  {
    schema: OUTSIDE_BOOKS_SCHEMA + EVALUATIONS_SCHEMA + UNEVALUATED_SCHEMA + OLDER_SERIES_SCHEMA,
  },
  { routes: identifyRoutes, endings: { ...IDENTIFY_ENDINGS, ...EVALUATION_ENDINGS } },
  { routes: coverSampleRoutes, schema: COVER_SAMPLES_SCHEMA },
  { schema: PHOTO_JOBS_SCHEMA, endings: WAITING_PHOTO_ENDINGS },
  { routes: coverRoutes, endings: COVER_ENDINGS },
  { routes: pageEvidenceRoutes, endings: PAGE_ENDINGS },
  { routes: setPhotoRoutes, endings: SET_PHOTO_ENDINGS },
  { routes: importRoutes, schema: IMPORTS_SCHEMA, endings: IMPORT_ENDINGS },
  { routes: exportRoutes, schema: EXPORTS_SCHEMA },
  { routes: reportRoutes, schema: REPORTS_SCHEMA, endings: REVIEW_ENDINGS },
  { routes: correctionRoutes, endings: CORRECTION_ENDINGS },
  { routes: contributionRoutes, schema: CONTRIBUTIONS_SCHEMA + BADGES_SCHEMA },
  { routes: planRoutes },
  { routes: wordRoutes, schema: WORDS_SCHEMA },
  { routes: statementRoutes, schema: STATEMENTS_SCHEMA },
  { routes: demoRoutes },
  { routes: legalRoutes },
  { routes: contentRoutes, schema: CONTENT_SCHEMA },
];

/**
 * Follows the order of the list, so a statement that relies on an earlier one needs a later place.
 * The text starts with the account schema, then settings, attempts, news and later; the next seven
 * parts have no schema and add an empty string instead of the word "undefined", and then come the
 * photos.
 */
export const SCHEMA = PARTS.map(({ schema = '' }) => schema).join('');
/**
 * Parts without endings give undefined, which `Object.assign` skips. All names share one object,
 * so they must differ between parts: if two parts used the same name, the later one in the list
 * would replace the earlier without an error. The empty object in front takes the copies, so that
 * no part's own object is changed.
 */
export const ENDINGS: Endings = Object.assign({}, ...PARTS.map(({ endings }) => endings));
