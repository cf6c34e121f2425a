import { useEffect, useRef, useState } from 'react';

/** The open layers that keep the focus inside. The last one is on top and has it. */
const layers: HTMLElement[] = [];

let focused: HTMLElement | undefined;
let hasRing = false;
let byKeys = false;
document.addEventListener('focusin', ({ target }) => {
  focused = target as HTMLElement;
  hasRing = focused.matches(':focus-visible');
  byKeys = hasRing && !focused.matches('input, textarea');
});

/**
 * Gives the focus back to an element, with a ring only if it had one. After typing, also on a phone,
 * browsers would put a ring around a button that a finger has tapped.
 */
const giveBack = (element: HTMLElement, focusVisible: boolean): void =>
  element.focus({ preventScroll: true, focusVisible });

/**
 * Moves the focus into a page that has just come to the front, if the user works with the keyboard.
 */
export function beginKeys(page: HTMLElement): void {
  if (!byKeys) return;
  page.tabIndex = -1;
  page.style.outline = 'none';
  page.focus({ preventScroll: true });
}

/**
 * When the tab key reaches a card at the edge of its row, browsers don't scroll if a part of the
 * card can be seen. This brings all of it into sight.
 */
document.addEventListener('keyup', ({ key }) => {
  if (key === 'Tab' && byKeys) focused?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
});

/**
 * The button that has opened a dialog. It may be disabled until the dialog is answered, and then
 * has lost the focus already.
 */
const findOpener = () =>
  focused?.isConnected && focused.matches(':disabled') ? focused : document.activeElement;

/** Screen readers call a dialog by its title, or without one by the button that has opened it. */
function giveName(layer: HTMLElement, opener: Element | null): void {
  const title = layer.querySelector('h1, h2, h3, [role="heading"]')?.textContent;
  if (title) layer.setAttribute('aria-label', title);
  else if (layer.hasAttribute('aria-label')) return;
  else if (opener instanceof HTMLElement && opener !== document.body)
    layer.setAttribute('aria-label', opener.getAttribute('aria-label') ?? opener.innerText);
}

/** Not every screen reader stays in a dialog by itself. */
function hideWhatIsBehind(): void {
  const top = layers.at(-1);
  for (const element of [document.getElementById('root')!, ...layers])
    element.setAttribute('aria-hidden', String(!!top && !element.contains(top)));
}

/**
 * Keeps the keyboard's focus in the layer on top. When the layer closes, the focus returns to where
 * it was before.
 */
export function useOwnFocus(active: boolean) {
  const layer = useRef<HTMLElement>(null);
  // Looked up at the first render, since a text field in the layer may take the focus at once.
  const [before] = useState(findOpener);
  const [hadRing] = useState(() => hasRing);
  useEffect(() => {
    const own = layer.current!;
    giveName(own, before);
    // When a sheet turns to its next page, the pressed button may be gone, and the focus with it.
    if (layers.at(-1) === own && !focused?.isConnected) own.focus({ preventScroll: true });
  });
  useEffect(() => {
    if (!active) return;
    const own = layer.current!;
    layers.push(own);
    const keep = () => {
      if (layers.at(-1) !== own || own.contains(document.activeElement)) return;
      // A field of the next dialog may have the focus before that dialog has joined the layers.
      // Then the field keeps it.
      const dialog = document.activeElement?.closest<HTMLElement>('[aria-modal="true"]');
      if (dialog && !layers.includes(dialog)) return;
      giveName(own, before);
      own.focus({ preventScroll: true });
    };
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => {
        keep();
        hideWhatIsBehind();
      });
    });
    document.addEventListener('focusin', keep);
    return () => {
      cancelAnimationFrame(frame);
      document.removeEventListener('focusin', keep);
      layers.splice(layers.indexOf(own), 1);
      own.removeAttribute('aria-hidden');
      hideWhatIsBehind();
      requestAnimationFrame(() => {
        const { activeElement: on, body } = document;
        const below = layers.at(-1);
        // The layer below may have taken the focus already. And a closing layer still shows the
        // pressed button for a moment.
        const isLost = on === body || on === below || own.contains(on);
        // The button that has opened the layer may have been replaced by another one, for example
        // because its text has changed. Then the layer below gets the focus.
        const back = before?.isConnected ? before : below;
        if (isLost && back instanceof HTMLElement) giveBack(back, hadRing);
      });
    };
  }, [active, before, hadRing]);
  return {
    ref: layer as React.RefObject<never>,
    role: 'dialog',
    'aria-modal': active,
    tabIndex: -1,
  } as const;
}

const places = new Map<string, { element: WeakRef<HTMLElement>; hadRing: boolean }>();

export function notePageLeft(page: string): void {
  // A text field would open the phone's keyboard again.
  if (focused && !focused.matches('input, textarea'))
    places.set(page, { element: new WeakRef(focused), hadRing: hasRing });
}

export function notePageBack(page: string): void {
  const place = places.get(page);
  places.delete(page);
  const element = place?.element.deref();
  requestAnimationFrame(() => {
    if (element && document.activeElement === document.body) giveBack(element, place!.hadRing);
  });
}

export const skippedByKeys = { tabIndex: -1 } as const;
