import { useEffect, useRef, useState } from 'react';

/** The layers that keep the focus; the last one has it. */
const layers: HTMLElement[] = [];

let focused: HTMLElement | undefined;
let byKeys = false;
document.addEventListener('focusin', ({ target }) => {
  focused = target as HTMLElement;
  byKeys = focused.matches(':focus-visible:not(input, textarea)');
});

/** Whoever goes by the keys is led into a page that has come, whatever has brought it. */
export function beginKeys(page: HTMLElement): void {
  if (!byKeys) return;
  page.tabIndex = -1;
  page.style.outline = 'none';
  page.focus({ preventScroll: true });
}

/** A browser leaves a card at the edge of its row when a part of it can be seen. */
document.addEventListener('keyup', ({ key }) => {
  if (key === 'Tab' && byKeys) focused?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
});

/** A button that waits for the dialog's answer is disabled, and has lost the focus by that. */
const findOpener = () =>
  focused?.isConnected && focused.matches(':disabled') ? focused : document.activeElement;

/** A dialog is called what its title says, or else what was pressed for it. */
function giveName(layer: HTMLElement, opener: Element | null): void {
  const title = layer.querySelector('h1, h2, h3, [role="heading"]')?.textContent;
  if (title) layer.ariaLabel = title;
  else if (opener instanceof HTMLElement && opener !== document.body)
    layer.ariaLabel ??= opener.ariaLabel ?? opener.innerText;
}

/** Not every screen reader stays in a dialog by itself. */
function hideWhatIsBehind(): void {
  const top = layers.at(-1);
  for (const element of [document.getElementById('root')!, ...layers])
    element.ariaHidden = top && !element.contains(top) ? 'true' : null;
}

/** The keyboard stays in the layer on top, and returns to where it was before. */
export function useOwnFocus(active: boolean) {
  const layer = useRef<HTMLElement>(null);
  // A field in the layer may take the focus as soon as it is there.
  const [before] = useState(findOpener);
  useEffect(() => {
    const own = layer.current!;
    giveName(own, before);
    // What was pressed may have made way for the sheet's next page.
    if (layers.at(-1) === own && !focused?.isConnected) own.focus({ preventScroll: true });
  });
  useEffect(() => {
    if (!active) return;
    const own = layer.current!;
    layers.push(own);
    const keep = () => {
      if (layers.at(-1) !== own || own.contains(document.activeElement)) return;
      // A field of the next dialog has the focus before that dialog stands on top.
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
      own.ariaHidden = null;
      hideWhatIsBehind();
      requestAnimationFrame(() => {
        const isLost = document.activeElement === document.body || document.activeElement === own;
        // What was pressed may say something else by now, and be another button.
        const back = before?.isConnected ? before : layers.at(-1);
        if (isLost && back instanceof HTMLElement) back.focus({ preventScroll: true });
      });
    };
  }, [active, before]);
  return {
    ref: layer as React.RefObject<never>,
    role: 'dialog',
    'aria-modal': active,
    tabIndex: -1,
  } as const;
}

const places = new Map<string, WeakRef<HTMLElement>>();

export function notePageLeft(page: string): void {
  // Fingers leave no place behind: a field would bring its keyboard back.
  if (byKeys && focused) places.set(page, new WeakRef(focused));
}

export function notePageBack(page: string): void {
  const place = places.get(page)?.deref();
  places.delete(page);
  requestAnimationFrame(() => {
    if (document.activeElement === document.body) place?.focus({ preventScroll: true });
  });
}

export const skippedByKeys = { tabIndex: -1 } as const;
