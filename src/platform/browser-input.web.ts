const BEFORE_ALL = { capture: true, passive: true };

/** When the last finger came down. */
let downAt = 0;

/**
 * A browser under load may tell a finger's last move only when the next finger is down, and a swipe
 * would then be measured from where the one before it had ended.
 */
function dropLateMove(event: TouchEvent): void {
  if (event.timeStamp < downAt) event.stopImmediatePropagation();
}

const HELD_MS = 300;
const pressable = (at: Element | null) => at?.closest('[tabindex]');

/**
 * What a long press has brought up may lie under the finger. Lifting the finger must not press it, as
 * it does in some browsers: it may be the answer that something is to be deleted.
 */
function dropStrayTap(event: TouchEvent): void {
  const { clientX, clientY } = event.changedTouches[0]!;
  const isHeld = event.timeStamp - downAt > HELD_MS;
  const under = isHeld && document.elementFromPoint(clientX, clientY);
  // A touch belongs to what it has begun on.
  const isStray = under && pressable(under) !== pressable(event.target as Element);
  if (isStray && event.cancelable) event.preventDefault();
}

/** A mouse moves things in the app; browsers would drag their pictures out of the page instead. */
function keepPicture(event: DragEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

const CHOICES = ['checkbox', 'radio', 'tab'];

/** The space bar ticks and chooses, as it does in any page, instead of scrolling. */
function pressWithSpace(event: KeyboardEvent): void {
  const on = event.target as HTMLElement;
  if (event.key !== ' ' || !CHOICES.includes(on.getAttribute('role') ?? '')) return;
  event.preventDefault();
  if (!event.repeat) on.click();
}

const STEPS: Record<string, number> = { ArrowUp: -1, ArrowLeft: -1, ArrowDown: 1, ArrowRight: 1 };

/** The arrow keys choose among radio buttons: a wheel of sixty minutes is one stop of the tab key. */
function chooseWithArrows(event: KeyboardEvent): void {
  const on = event.target as HTMLElement;
  const step = STEPS[event.key];
  const group = on.matches('[role="radio"]') && on.closest('[role="radiogroup"]');
  if (!step || !group) return;
  event.preventDefault();
  const open = group.querySelectorAll<HTMLElement>('[role="radio"]:not([aria-disabled="true"])');
  const next = open[[...open].indexOf(on) + step];
  next?.focus({ preventScroll: true });
  next?.click();
}

/** Fingers, mouse and keys do what people expect of an app. */
export function mendBrowserInput(): void {
  window.addEventListener('touchstart', ({ timeStamp }) => (downAt = timeStamp), BEFORE_ALL);
  window.addEventListener('touchmove', dropLateMove, BEFORE_ALL);
  window.addEventListener('touchend', dropStrayTap, { capture: true, passive: false });
  window.addEventListener('dragstart', keepPicture, true);
  window.addEventListener('keydown', pressWithSpace);
  window.addEventListener('keydown', chooseWithArrows);
}
