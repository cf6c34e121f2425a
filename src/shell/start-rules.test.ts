/*
 * Tests the start rules as plain functions on hand-made states, without the app or its storage. It
 * covers where routeTarget sends a user, who is asked about age, and how long the questions stay
 * on screen.
 */
import { asksAge, learned, routeTarget, type StartState, whatShows } from './start-rules';

/**
 * The four values that isAllKnown needs. Without any one of them routeTarget gives null, as the
 * last row below shows.
 */
const adult: StartState = { signedIn: false, guest: false, age: 'adult', childDevice: false };
const minor: StartState = { ...adult, age: 'minor' };

// Null means that the app stays where it is. The young guest is free in 'book' but not on 'login',
// because the rule for minors comes before the one for guests.
test.each([
  ['a parent opens a book link', { ...adult, signedIn: true }, 'book', null],
  ['a parent has just signed in', { ...adult, signedIn: true }, 'login', 'away'],
  ['a child has just been paired', { ...minor, signedIn: true }, 'kid-entry', 'away'],
  ['a parent has signed out', adult, '(tabs)', '/login'],
  ['a parent signs in', adult, 'login', null],
  ['a grown-up on the page for children', adult, 'kid-entry', '/login'],
  ['a child has no device yet', minor, '(tabs)', '/kid-entry'],
  ['a child on the page for grown-ups', minor, 'login', '/kid-entry'],
  ['a guest looks around', { ...adult, guest: true }, '(tabs)', null],
  ['a young guest looks around', { ...minor, guest: true }, 'book', null],
  ['a young guest would sign in', { ...minor, guest: true }, 'login', '/kid-entry'],
  ['the token is still being read', { ...adult, signedIn: undefined }, '(tabs)', null],
])('%s', (_, start, area, target) => {
  expect(routeTarget(start, area)).toBe(target);
});

// Age null means not answered yet, unlike undefined, which means not read yet.
test('only a visitor is asked who uses the device', () => {
  const visitor = { ...adult, age: null };
  expect(asksAge(visitor)).toBe(true);
  expect([adult, { ...visitor, guest: true }, { ...visitor, signedIn: true }].some(asksAge)).toBe(
    false,
  );
});

// Age null sets `asking` in the first step. The answer 'adult' leaves it true, so even with
// consent given the questions stay until `asking` is set to false.
test('the card stays until it is done, though the age is known by then', () => {
  const visitor = learned({ library: 'open', consent: true }, { ...adult, age: null });
  expect(whatShows(visitor)).toBe('questions');
  const answered = learned(visitor, { age: 'adult' });
  expect(whatShows(answered)).toBe('questions');
  expect(whatShows(learned(answered, { asking: false }))).toBe('pages');
});
