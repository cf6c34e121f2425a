import { countNextSwipe } from './count-swipe.web';

/**
 * Lets sheets and pages listen to the Escape key and to the browser's back button.
 *
 * Nothing can stop the back button from taking a step in the browser's history. So each page has
 * two entries there: its own and, above it, a cover. As long as anybody listens, the cover lies in
 * front. After a press, this module tells the listeners and goes forward to the cover again.
 *
 * Only the browser knows where a press leads. It passes over entries that nobody has touched, and
 * over those that a page has added without a touch; for such an entry, Chrome even leaves the whole
 * app. So any step back counts as a press, wherever it leads. And a cover stays in the history when
 * nobody listens any more, since a new one might come without a touch.
 *
 * The router doesn't know of the covers. This module therefore stands between the router and the
 * history, and leads the router's changes past the covers.
 */
const listeners: (() => boolean)[] = [];

interface Entry {
  /** By this, the router recognises its pages. */
  id?: string;
  /** How many entries lie below. Pages have even places, and their covers the odd ones above. */
  place: number;
  address: string;
}

const browser = {
  push: history.pushState.bind(history),
  replace: history.replaceState.bind(history),
  go: history.go.bind(history),
  state: Object.getOwnPropertyDescriptor(History.prototype, 'state')!.get!.bind(history),
};

const readEntry = (): Entry => ({ place: 0, ...browser.state(), address: location.href });
const isCover = (place: number) => place % 2 === 1;
const pageOf = (place: number) => place - (place % 2);

/** The entry where the user is. After a press, the browser is further down until it has returned. */
let here = readEntry();
/** The browser's place. When it reports a step, this is still the place that it has left. */
let front = here.place;
/** The highest place of which this module knows. */
let top = here.place;

function write(how: 'push' | 'replace', entry: Entry) {
  browser[how](entry, '', entry.address);
  here = readEntry();
  front = here.place;
  if (how === 'push') top = front;
}

/**
 * A browser doesn't take a step at once, a busy one takes it much later, and some steps never
 * happen. After this time, this module stops waiting for the step.
 */
const STEP_MS = 3000;
let step: 'own' | 'router' | null = null;
let overdue: ReturnType<typeof setTimeout> | undefined;

function goTo(place: number, whose: 'own' | 'router') {
  step = whose;
  clearTimeout(overdue);
  overdue = setTimeout(() => arrive(readEntry()), STEP_MS);
  here = { ...here, place };
  browser.go(place - front);
}

function arrive(at: Entry) {
  clearTimeout(overdue);
  step = null;
  here = at;
  waiting.splice(0).forEach(inTurn);
  if (!step) routerState = here;
  settle();
}

/**
 * Changes that the router asks for during a step. Made at once, they would be written to the entry
 * that the browser is about to leave.
 */
const waiting: (() => void)[] = [];

function inTurn(change: () => void) {
  if (step) waiting.push(change);
  else change();
}

const addCover = () => write('push', { ...here, place: here.place + 1 });

/**
 * When a sheet closes, the next one often opens at once, and a page that comes back takes a moment
 * until it listens again. So the cover is left only after a while.
 */
const LEAVE_MS = 400;
let settling: ReturnType<typeof setTimeout> | undefined;

function settle() {
  clearTimeout(settling);
  const listens = listeners.length > 0;
  const move = () => {
    if (step || listens === isCover(here.place)) return;
    if (!listens) goTo(here.place - 1, 'own');
    else if (here.place < top) goTo(here.place + 1, 'own');
    // Browsers would pass over a cover that comes before the first touch.
    else if (navigator.userActivation?.hasBeenActive !== false) addCover();
  };
  settling = setTimeout(move, listens ? 0 : LEAVE_MS);
}

/** What the router has written last, or found after a step. It reads this again right away. */
let routerState: unknown = browser.state();
Object.defineProperty(history, 'state', { configurable: true, get: () => routerState });

history.pushState = (state: object | null, _, address) => {
  routerState = state;
  inTurn(() => {
    if (!isCover(here.place)) addCover();
    write('push', { ...state, place: here.place + 1, address: String(address ?? here.address) });
    settle();
  });
};

history.replaceState = (state: object | null, _, address) => {
  routerState = state;
  inTurn(() =>
    write('replace', { ...state, place: here.place, address: String(address ?? here.address) }),
  );
};

history.go = (by = 0) => inTurn(() => goTo(pageOf(here.place) + 2 * by, 'router'));

const press = () => [...listeners].reverse().some((listener) => listener());

/** Returns whether the step leads to another page, so that the router has to hear of it. */
function follow(entry: Entry): boolean {
  const left = front;
  front = entry.place;
  // An earlier version of the app wrote entries without a place. Above such an entry may lie another
  // page instead of its cover. So nothing counts as known there, and the page gets a new cover.
  if (browser.state()?.place === undefined) top = front;
  if (step && front === here.place) {
    const isOwn = step === 'own';
    // The router may have given the page another address since this entry was written.
    if (isOwn) write('replace', here);
    arrive(isOwn ? here : entry);
    return !isOwn;
  }
  // After a press, Chrome forgets that the app was ever touched.
  countNextSwipe();
  // A second press may come before the browser has returned from the first one. The router may
  // already wait to leave the page. Its step has to start there, or it would lead one page too far.
  const isReturning = front < here.place && (front > left || waiting.length > 0);
  if (isReturning || (front < left && press())) {
    if (!step || isReturning) goTo(here.place, step ?? 'own');
    return false;
  }
  const isSamePage = pageOf(front) === pageOf(here.place) || entry.address === here.address;
  if (!step && front !== left && isSamePage) {
    // Such a step shows nothing new, so the user gets another one. It may lead from an unused cover
    // to its page. Or after a reload, the router has opened a page again instead of going back.
    here = entry;
    browser.go(Math.sign(front - left));
    settle();
    return false;
  }
  arrive(entry);
  return true;
}

Object.assign(window, {
  // The listener in `public/index.html` calls this. It is older than the router's, so this module
  // hears of each step first.
  onWayBack(event: PopStateEvent) {
    if (!follow(readEntry())) event.stopImmediatePropagation();
  },
});
countNextSwipe();

/**
 * Safari forgets a touch after some seconds. So a page gets its cover with the first touch, also if
 * nobody listens yet.
 */
function onTouch() {
  if (!step && here.place === top && !isCover(top)) addCover();
  settle();
}
window.addEventListener('pointerup', onTouch, true);
window.addEventListener('keyup', onTouch, true);
// React Native Web's text boxes don't pass their keys on, so this listens before they do.
window.addEventListener(
  'keydown',
  (event) => {
    // While a Chinese word is being typed, Escape only cancels that word. Safari reports the end of
    // the typing too early, and only the old key code 229 shows that the key belonged to the word.
    const isComposing = event.isComposing || event.keyCode === 229;
    if (event.key !== 'Escape' || isComposing) return;
    // A key that is held down closes only one sheet, not all of them.
    if (event.repeat || press()) event.preventDefault();
  },
  { capture: true },
);
// A step in the history would keep the browser from leaving for another address, or from a reload.
window.addEventListener('beforeunload', () => clearTimeout(settling));
// After a reload, the cover may lie in front although nobody listens.
settle();

/**
 * The newest listener hears of Escape and the back button first. If it returns true, no other does.
 */
export function onBack(listener: () => boolean): () => void {
  listeners.push(listener);
  settle();
  return () => {
    const at = listeners.lastIndexOf(listener);
    if (at >= 0) listeners.splice(at, 1);
    settle();
  };
}
