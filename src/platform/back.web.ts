/**
 * Escape and the browser's back button. That one cannot be refused, so an entry of its own lies on
 * top of the page's while anybody listens: going back takes it away, and the page stays. The router
 * knows nothing of that entry: what it asks of the history is led past it.
 */
const listeners: (() => boolean)[] = [];

/** What the history keeps with an entry; the router tells its pages apart by the id. */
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

/** The entry in front, as it was before the browser takes a step. */
let front = readEntry();

function write(how: 'push' | 'replace', entry: Entry | null, address?: string | URL | null) {
  browser[how](entry, '', address);
  front = readEntry();
}

/** A browser takes its steps later, a busy one much later, and now and then none at all. */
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
  /** The router reads it back at once. */
  state: unknown;
  make: () => void;
}

/** What the router asks for meanwhile: it would be written to the entry that is being left. */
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

/** A sheet often makes way for the next one: the history waits until that is clear. */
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
  // The page's own entry has to change, and lies below.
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
  // Neither is a way from page to page.
  if (step === 'own' || (!step && isOwnEntry)) event.stopImmediatePropagation();
  if (step) arrive();
  else if (isOwnEntry && left.covered && !press()) go(-1, 'router');
  else settle();
}

// Called by the page itself, whose listener is there before the router's.
Object.assign(window, { onWayBack: onPopState });
// React Native Web's text boxes keep their keys to themselves: listen before them.
window.addEventListener(
  'keydown',
  (event) => {
    // Safari has ended the composing by then, and only the old number tells of it.
    const isComposing = event.isComposing || event.keyCode === 229;
    if (event.key !== 'Escape' || isComposing) return;
    // A key that is held down closes one thing.
    if (event.repeat || press()) event.preventDefault();
  },
  { capture: true },
);
// A reload may have left the entry behind.
settle();

/** For the newest listener that wants it: true means that it was used. */
export function onBack(listener: () => boolean): () => void {
  listeners.push(listener);
  settle();
  return () => {
    const at = listeners.lastIndexOf(listener);
    if (at >= 0) listeners.splice(at, 1);
    settle();
  };
}
