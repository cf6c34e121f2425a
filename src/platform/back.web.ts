/**
 * Lets sheets and pages listen to the Escape key and to the browser's back button.
 *
 * Nothing can stop the back button from taking a step in the browser's history. So as long as
 * anybody listens, a second entry for the same page, the cover, lies on top of the page's own
 * entry: going back only removes the cover, and the page stays.
 *
 * The router doesn't know of the cover. This module therefore stands between the router and the
 * history, and leads the router's changes past the cover.
 */
const listeners: (() => boolean)[] = [];

/**
 * The state that the history keeps with an entry. The router recognises its pages by the `id`;
 * `covered` marks the cover.
 */
interface Entry {
  id?: string;
  covered?: boolean;
}

const browser = {
  push: history.pushState.bind(history),
  replace: history.replaceState.bind(history),
  go: history.go.bind(history),
  state: Object.getOwnPropertyDescriptor(History.prototype, 'state')!.get!.bind(history),
};

const readEntry = (): Entry => browser.state() ?? {};
const isCovered = (): boolean => !!readEntry().covered;

/**
 * The entry in front. When the browser reports a step, this is still the entry that it has left.
 */
let front = readEntry();

function write(how: 'push' | 'replace', entry: Entry | null, address?: string | URL | null) {
  browser[how](entry, '', address);
  front = readEntry();
}

/**
 * A browser doesn't take a step at once, a busy one takes it much later, and some steps never
 * happen. After this time, this module stops waiting for the step.
 */
const STEP_MS = 3000;
let step: 'own' | 'router' | null = null;
let overdue: ReturnType<typeof setTimeout> | undefined;

function go(by: number, whose: 'own' | 'router') {
  step = whose;
  clearTimeout(overdue);
  overdue = setTimeout(arrive, STEP_MS);
  browser.go(by);
}

interface Change {
  /** What `history.state` answers while the change still waits: the router reads it right away. */
  state: unknown;
  make: () => void;
}

/**
 * Changes that the router asks for during a step. Made at once, they would be written to the entry
 * that the browser is about to leave.
 */
const waiting: Change[] = [];

function inTurn(change: Change) {
  if (step) waiting.push(change);
  else change.make();
}

function arrive() {
  clearTimeout(overdue);
  step = null;
  waiting.splice(0).forEach(inTurn);
  settle();
}

/**
 * When a sheet closes, the next one often opens at once. So the cover is added or removed only
 * after a short while, when it is clear whether anybody still listens.
 */
const SETTLE_MS = 50;
let settling: ReturnType<typeof setTimeout> | undefined;

function settle() {
  clearTimeout(settling);
  settling = setTimeout(() => {
    if (step) return;
    const listens = listeners.length > 0;
    if (listens && !isCovered()) write('push', { ...readEntry(), covered: true });
    else if (!listens && isCovered()) go(-1, 'own');
  }, SETTLE_MS);
}

Object.defineProperty(history, 'state', {
  configurable: true,
  get: () => (waiting.length > 0 ? waiting.at(-1)!.state : browser.state()),
});

history.pushState = (state: Entry | null, _, address) =>
  inTurn({
    state,
    make() {
      write(isCovered() ? 'replace' : 'push', state, address);
      settle();
    },
  });

history.replaceState = (state: Entry | null, _, address) => {
  const isOther =
    state?.id !== readEntry().id ||
    (address != null && new URL(address, location.href).href !== location.href);
  // The router gives this entry another page or address. That belongs to the page's own entry,
  // which lies below the cover, so the cover has to go first.
  if (isOther && isCovered() && !step) go(-1, 'own');
  inTurn({
    state,
    make: () => write('replace', isCovered() ? { ...state, covered: true } : state, address),
  });
};

history.go = (by = 0) =>
  inTurn({
    state: history.state,
    make: () => go(by < 0 && isCovered() ? by - 1 : by, 'router'),
  });

const press = () => [...listeners].reverse().some((listener) => listener());

function onPopState(event: PopStateEvent) {
  const left = front;
  front = readEntry();
  const isOwnEntry = left.id === front.id && !!left.covered !== !!front.covered;
  // The router must not hear of steps that this module has taken, nor of those between a page and
  // its cover: they lead to no other page.
  if (step === 'own' || (!step && isOwnEntry)) event.stopImmediatePropagation();
  if (step) arrive();
  else if (isOwnEntry && left.covered && !press()) go(-1, 'router');
  else settle();
}

// The listener in `public/index.html` calls this. It is older than the router's, so this module
// hears of each step first.
Object.assign(window, { onWayBack: onPopState });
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
// After a reload, the cover may still lie in the history although nobody listens. This removes it.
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
