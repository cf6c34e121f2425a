import { Dimensions, type ScaledSize } from 'react-native';

import { mainScroller, scrollerAround } from './passes-wheel.web';

const BEFORE_ALL = { capture: true, passive: true };

/** When the last finger came down. */
let downAt = 0;

/**
 * A busy browser may report a finger's last move only when the next finger is already down. The
 * next swipe would then be measured from where the former one ended.
 */
function dropLateMove(event: TouchEvent): void {
  if (event.timeStamp < downAt) event.stopImmediatePropagation();
}

const HELD_MS = 300;
const pressable = (at: Element | null) => at?.closest('[tabindex]');

/**
 * A long press may open something right under the finger, such as the question whether to delete.
 * In some browsers, lifting the finger would then press a button there.
 */
function dropStrayTap(event: TouchEvent): void {
  const { clientX, clientY } = event.changedTouches[0]!;
  const isHeld = event.timeStamp - downAt > HELD_MS;
  const under = isHeld && document.elementFromPoint(clientX, clientY);
  // The event's target is the element on which the touch began.
  const isStray = under && pressable(under) !== pressable(event.target as Element);
  if (isStray && event.cancelable) event.preventDefault();
}

/**
 * Lets a mouse drag things within the app. Otherwise browsers would drag the pictures on them out
 * of the page.
 */
function keepPicture(event: DragEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

/** Lets a mouse select what was typed. The tabs would take the same drag for a swipe. */
function keepSelecting(event: MouseEvent): void {
  const isTyping = document.activeElement?.matches('input, textarea');
  if (isTyping && event.buttons > 0) event.stopPropagation();
}

/** How far a mouse moves before it drags a row instead of clicking something there. */
const DRAG = 6;

/**
 * Lets a mouse drag rows of cards or chips sideways, as a finger does. A plain wheel only turns up
 * and down, so it never gets to what such a row hides.
 */
function dragRow(down: MouseEvent): void {
  let row = down.target as Element | null;
  if (down.button !== 0 || row?.matches('input, textarea')) return;
  while (row && (row.scrollWidth <= row.clientWidth || getComputedStyle(row).overflowX !== 'auto'))
    row = row.parentElement;
  if (!row) return;

  const from = row.scrollLeft;
  const hasStops = getComputedStyle(row).scrollSnapType !== 'none';
  const until = new AbortController();
  const first = { capture: true, signal: until.signal };
  let isDragged = false;
  const move = (event: MouseEvent) => {
    const way = down.clientX - event.clientX;
    // A card that was held first is moved itself, if it can be.
    const isHeld = !isDragged && event.timeStamp - down.timeStamp > HELD_MS;
    if (isHeld || event.buttons === 0) return until.abort();
    isDragged ||= Math.abs(way) > DRAG;
    if (!isDragged) return;
    // The tabs would take the same drag for a swipe to the next tab.
    event.stopPropagation();
    if (!hasStops) row.scrollLeft = from + way;
  };
  const up = (event: MouseEvent) => {
    if (!isDragged) return until.abort();
    // Where one card at a time is shown, the browser goes on to the next one.
    if (hasStops) row.scrollBy({ left: down.clientX - event.clientX, behavior: 'smooth' });
    // The click follows at once, and would open the card under the mouse.
    setTimeout(() => until.abort(), 0);
  };
  window.addEventListener('mousemove', move, first);
  window.addEventListener('selectstart', (event) => event.preventDefault(), first);
  window.addEventListener('mouseup', up, first);
  window.addEventListener('click', (event) => isDragged && event.stopPropagation(), first);
}

/** The keys that press what has such a role, as in any page. */
const PRESSES: Record<string, string> = { checkbox: ' ', radio: ' ', tab: ' ', link: 'Enter' };

/**
 * Browsers only do this for their own kinds of buttons, and for links with an address, which the
 * app's links don't have.
 */
function pressWithKey(event: KeyboardEvent): void {
  const on = event.target as HTMLElement;
  if (event.key !== PRESSES[on.getAttribute('role') ?? '']) return;
  event.preventDefault();
  if (!event.repeat) on.click();
}

const STEPS: Record<string, number> = { ArrowUp: -1, ArrowLeft: -1, ArrowDown: 1, ArrowRight: 1 };

/**
 * Lets the arrow keys choose among radio buttons. In a wheel, the tab key stops only at the chosen
 * row. Otherwise users would have to press it sixty times to get past the minutes.
 */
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

/** How many windows further the keys scroll. */
const SCROLLS: Record<string, number> = {
  ArrowUp: -0.05,
  ArrowDown: 0.05,
  PageUp: -0.9,
  PageDown: 0.9,
  ' ': 0.9,
  Home: -1000,
  End: 1000,
};

/**
 * The focus often lies outside what scrolls, as on a tab that was just clicked. Browsers would then
 * scroll nothing. So the keys scroll what stands in the middle of the window.
 */
function scrollWithKeys(event: KeyboardEvent): void {
  const on = event.target as Element;
  const windows = SCROLLS[event.key];
  const isTaken = event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey;
  if (!windows || isTaken || on.matches('input, textarea') || scrollerAround(on)) return;
  if (event.key === ' ' && !on.matches('body, h1')) return;
  event.preventDefault();
  mainScroller()?.scrollBy({ top: windows * innerHeight, behavior: 'smooth' });
}

/**
 * React Native Web makes the window lower while the keyboard covers a part of it; phones don't. The
 * page would then be laid out anew under the finger that has just tapped a text field.
 */
function keepHeight({ window }: { window: ScaledSize }): void {
  window.height = document.documentElement.clientHeight;
}

/** Fingers, mouse and keys do what people expect of an app. */
export function mendBrowserInput(): void {
  Dimensions.addEventListener('change', keepHeight);
  window.addEventListener('touchstart', ({ timeStamp }) => (downAt = timeStamp), BEFORE_ALL);
  window.addEventListener('touchmove', dropLateMove, BEFORE_ALL);
  window.addEventListener('touchend', dropStrayTap, { capture: true, passive: false });
  window.addEventListener('dragstart', keepPicture, true);
  window.addEventListener('mousemove', keepSelecting, true);
  window.addEventListener('mousedown', dragRow);
  // React Native Web doesn't pass the enter key on, so this listens before it does.
  window.addEventListener('keydown', pressWithKey, true);
  window.addEventListener('keydown', chooseWithArrows);
  window.addEventListener('keydown', scrollWithKeys);
}
