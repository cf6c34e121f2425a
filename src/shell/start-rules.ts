import { type NoLibrary } from '@/platform/no-library';
import { type AgeAnswer } from '@/store/consent';

/** What the start has found out; what is missing is still being asked. */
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
  /** The card has asked who uses the device, and is not done yet. */
  asking?: boolean;
}

export const isAllKnown = ({ signedIn, guest, age, childDevice }: StartState): boolean =>
  [signedIn, guest, age, childDevice].every((value) => value !== undefined);

/** A visitor is asked who uses the device. */
export const asksAge = ({ signedIn, guest, age }: StartState): boolean =>
  signedIn === false && guest === false && age === null;

/** An answer alone does not end the card: it may go on to ask for consent. */
export function learned(before: StartState, known: StartState): StartState {
  const now = { ...before, ...known };
  return asksAge(now) ? { ...now, asking: true } : now;
}

/** The app's pages exist once its questions are answered. */
export const isPastQuestions = ({ library, consent, asking }: StartState): boolean =>
  library === 'open' && consent === true && !asking;

/** A child's grown-up is asked for consent in a child's place. */
export const asksGuardian = ({ age, childDevice }: StartState): boolean =>
  age === 'minor' || childDevice === true;

/** "away" leaves the sign-in pages for the page that this user begins with. */
type RouteTarget = '/login' | '/kid-entry' | 'away' | null;

/** Where the app has to go from the given area; none where it may stay. */
export function routeTarget(start: StartState, area: string): RouteTarget {
  if (!isAllKnown(start)) return null;
  const { signedIn, guest, age } = start;
  if (signedIn) return area === 'login' || area === 'kid-entry' ? 'away' : null;
  if (age === 'minor' && area === 'login') return '/kid-entry';
  if (guest) return null;
  const home = age === 'minor' ? '/kid-entry' : '/login';
  return `/${area}` === home ? null : home;
}
