import { type NoLibrary } from '@/platform/no-library';
import { type AgeAnswer } from '@/store/consent';

/** What the app has found out since its start. A missing value isn't known yet. */
export interface StartState {
  signedIn?: boolean;
  guest?: boolean;
  /** The chosen colour scheme is in force. */
  appearance?: true;
  consent?: boolean;
  age?: AgeAnswer;
  /** This phone is a child's own device. */
  childDevice?: boolean;
  library?: 'open' | NoLibrary['why'] | 'closed';
  /** True from the question who uses the device until all questions are answered. */
  asking?: boolean;
}

export const isAllKnown = ({ signedIn, guest, age, childDevice }: StartState): boolean =>
  [signedIn, guest, age, childDevice].every((value) => value !== undefined);

/** Whether to ask who uses the device. Guests aren't asked, nor are users who are signed in. */
export const asksAge = ({ signedIn, guest, age }: StartState): boolean =>
  signedIn === false && guest === false && age === null;

/**
 * Adds what has been found out. `asking` stays true after the question about age is answered, since
 * the question about consent may follow.
 */
export function learned(before: StartState, known: StartState): StartState {
  const now = { ...before, ...known };
  return asksAge(now) ? { ...now, asking: true } : now;
}

/**
 * What the app shows: its pages, the first questions, or why the database can't be opened. Undefined
 * as long as that isn't known. Pages for developers open without the questions.
 */
export function whatShows(start: StartState, isDevPage = false) {
  const { library, consent, asking } = start;
  if (library !== 'open') return library;
  if (isDevPage || (consent && !asking)) return 'pages';
  return consent !== undefined && isAllKnown(start) ? 'questions' : undefined;
}

/** Whether a child uses this device. Then the question about consent is for a parent. */
export const asksGuardian = ({ age, childDevice }: StartState): boolean =>
  age === 'minor' || childDevice === true;

/** "away" leaves the sign-in pages for the page that this user begins with. */
type RouteTarget = '/login' | '/kid-entry' | 'away' | null;

/** Where the app has to go from the given area, or null if it may stay there. */
export function routeTarget(start: StartState, area: string): RouteTarget {
  if (!isAllKnown(start)) return null;
  const { signedIn, guest, age } = start;
  if (signedIn) return area === 'login' || area === 'kid-entry' ? 'away' : null;
  if (age === 'minor' && area === 'login') return '/kid-entry';
  if (guest) return null;
  const home = age === 'minor' ? '/kid-entry' : '/login';
  return `/${area}` === home ? null : home;
}
