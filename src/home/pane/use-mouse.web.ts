import { useFocusEffect } from 'expo-router';
import { type RefObject, useCallback, useEffect } from 'react';
import { type View } from 'react-native';

import { isAtTop } from '@/ui/at-top';
import { type Pane } from './use-pane';

/** How far a wheel has to turn. One notch of any wheel is enough. */
const FAR = 40;
/**
 * Wheel events closer together than this belong to one movement. A touchpad goes on sending them
 * for a while after the fingers have left it.
 */
const PAUSE_MS = 200;
/** How far the mouse may move during a click. */
const STILL = 10;

/** A wheel or touchpad brings the books up and, from the top of their list, down again. */
function watchWheel({ position, raise, lower }: Pick<Pane, 'position' | 'raise' | 'lower'>) {
  let lastAt = -PAUSE_MS;
  /** How far this movement has come; null when it is not for the pane. */
  let turned: number | null = null;
  let hasMoved = false;
  return (event: WheelEvent) => {
    const isDown = position.get() === 0;
    if (event.timeStamp - lastAt >= PAUSE_MS) {
      hasMoved = false;
      turned = isDown || isAtTop(event.target, event.currentTarget!) ? 0 : null;
    }
    lastAt = event.timeStamp;
    // The rest of the movement is ignored, or it would scroll the list that it has just brought up.
    if (hasMoved) return event.preventDefault();
    if (turned === null) return;
    const way = isDown ? event.deltaY : -event.deltaY;
    turned = way > Math.abs(event.deltaX) ? turned + way : null;
    if (turned === null || turned < FAR) return;
    hasMoved = true;
    if (isDown) raise();
    else lower();
  };
}

/**
 * Stops clicks that end a drag. A finger that has moved taps nothing, but for a mouse the browser
 * reports a click all the same.
 */
function watchDrags() {
  let from = { x: 0, y: 0 };
  return {
    press: ({ x, y }: MouseEvent) => void (from = { x, y }),
    click(event: MouseEvent) {
      const isKey = event.detail === 0;
      if (!isKey && Math.hypot(event.x - from.x, event.y - from.y) > STILL) event.stopPropagation();
    },
  };
}

/** Escape lowers the books, unless the key has closed something else or the user is typing. */
const watchEscape =
  (lower: () => void) =>
  ({ key, defaultPrevented }: KeyboardEvent) => {
    const isTyping = document.activeElement?.matches('input, textarea');
    if (key === 'Escape' && !defaultPrevented && !isTyping) lower();
  };

/** Lets a parent at a laptop do what a finger does on a phone. */
export function useMouse(page: RefObject<View | null>, { position, raise, lower }: Pane): void {
  useFocusEffect(
    useCallback(() => {
      const escape = watchEscape(lower);
      window.addEventListener('keydown', escape);
      return () => window.removeEventListener('keydown', escape);
    }, [lower]),
  );
  useEffect(() => {
    const element = page.current as unknown as HTMLElement;
    const wheel = watchWheel({ position, raise, lower });
    const { press, click } = watchDrags();
    element.addEventListener('wheel', wheel, { passive: false });
    element.addEventListener('mousedown', press, true);
    element.addEventListener('click', click, true);
    return () => {
      element.removeEventListener('wheel', wheel);
      element.removeEventListener('mousedown', press, true);
      element.removeEventListener('click', click, true);
    };
  }, [page, position, raise, lower]);
}
