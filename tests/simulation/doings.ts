/*
 * Gathers the doings of the neighbouring modules and picks one for a phone, as a name and a
 * function that the caller runs with the hand. Signing in and being let in come before any free
 * choice, and the first check that applies decides.
 */
import { badges } from './doings/badges';
import { books } from './doings/books';
import { boxes } from './doings/boxes';
import { children } from './doings/children';
import { apart, asked, family, mums, others } from './doings/family';
import { lists } from './doings/lists';
import { notes } from './doings/notes';
import { places } from './doings/places';
import { plans } from './doings/plans';
import { readings } from './doings/readings';
import { asking, wishes } from './doings/wishes';
import { type Doings, type Hand } from './hand';

type Doing = [what: string, act: Doings[string]];

/**
 * Doings are keyed by their words, so two modules that used the same words would leave only the
 * later one.
 */
const daily = {
  ...badges,
  ...books,
  ...boxes,
  ...children,
  ...lists,
  ...notes,
  ...places,
  ...plans,
  ...readings,
  ...wishes,
};

/** What a child does on a device of its own. */
const childs: Doings = {
  'scans a book': daily['scans a book'],
  'logs a reading': daily['logs a reading'],
  'leaves a note': daily['leaves a note'],
  ...asking,
};

/** Picks something that somebody could do with the phone now. */
export async function nextDoing({ app, chance, home, phone }: Hand): Promise<Doing> {
  if (!(await app.getToken())) return ['signs in', () => home.signIn(phone)];
  if ((await app.getMyAccess()).pending) return ['waits to be let in', async () => {}];
  const oneOf = (doings: Doings) => chance.pick(Object.entries(doings));
  if (phone === home.mia) return oneOf(childs);
  if (home.isApart(phone) && chance.maybe(0.1)) return oneOf(apart);
  if (home.isAsked && chance.maybe(0.1)) return oneOf(asked);
  // If `maybe(0.1)` holds one time in ten, a phone that passed both checks above reaches this with
  // 0.9 × 0.9 = 0.81, and does something daily with 0.729.
  if (!chance.maybe(0.1)) return oneOf(daily);
  return oneOf({ ...family, ...(phone.user === 'Mum' ? mums : others) });
}
