/**
 * Escape and the browser's back button. That one cannot be refused, so an entry of its own lies on
 * top of the page's while anybody listens: going back takes it away, and the page stays.
 */
const listeners: (() => boolean)[] = [];

/** A sheet often makes way for the next one: the history waits until that is clear. */
const SETTLE_MS = 50;
let settling: ReturnType<typeof setTimeout> | undefined;
let ownStep = false;
let afterOwnStep: (() => void) | undefined;

/** So long the router may take to bring the history in line with its pages. */
const RESTACK_MS = 300;
let restacking = false;

const isCovered = (): boolean => !!history.state?.covered;

function settle() {
  clearTimeout(settling);
  settling = setTimeout(() => {
    if (restacking) return;
    if (listeners.length > 0 && !isCovered()) {
      history.pushState({ ...history.state, covered: true }, '');
    } else if (listeners.length === 0 && isCovered()) {
      ownStep = true;
      history.back();
    }
  }, SETTLE_MS);
}

const press = () => [...listeners].reverse().some((listener) => listener());

function onPopState(event: PopStateEvent) {
  if (ownStep) {
    ownStep = false;
    // The router must not take this step for its own.
    event.stopImmediatePropagation();
    afterOwnStep?.();
    afterOwnStep = undefined;
  } else if (restacking) {
    // Nobody has gone back.
  } else if (isCovered()) {
    // A page was opened from a sheet, and left again: the router shows the page below, whose sheet
    // may still be open.
    settle();
  } else if (listeners.length > 0) {
    event.stopImmediatePropagation();
    press();
    settle();
  }
}

// A browser asks the window's listeners in the order of their coming, and the router comes with the
// first page.
window.addEventListener('popstate', onPopState);
// React Native Web's text boxes keep their keys to themselves: listen before them.
window.addEventListener(
  'keydown',
  (event) => {
    if (event.key === 'Escape' && !event.isComposing) press();
  },
  { capture: true },
);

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

/** Before another page takes the place of this one: that one would leave this one's entry behind. */
export function clearWayBack(): Promise<void> {
  clearTimeout(settling);
  if (!isCovered() || ownStep) return Promise.resolve();
  ownStep = true;
  return new Promise((resolve) => {
    afterOwnStep = resolve;
    history.back();
  });
}

/** Takes pages away below the one in front, for which the router steps back in the history. */
export async function restack(change: () => void): Promise<void> {
  await clearWayBack();
  restacking = true;
  change();
  setTimeout(() => {
    restacking = false;
    settle();
  }, RESTACK_MS);
}
