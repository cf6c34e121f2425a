import { useEffect, useRef, useState } from 'react';

/** The layers that keep the focus; the last one has it. */
const layers: HTMLElement[] = [];

/** A dialog is called what its title says. */
function nameByTitle(layer: HTMLElement): void {
  const title = layer.querySelector('h1, h2, h3, [role="heading"]')?.textContent;
  if (title) layer.setAttribute('aria-label', title);
}

/** The keyboard stays in the layer on top, and returns to where it was before. */
export function useOwnFocus(active: boolean) {
  const layer = useRef<HTMLElement>(null);
  // A field in the layer may take the focus as soon as it is there.
  const [before] = useState(() => document.activeElement);
  useEffect(() => nameByTitle(layer.current!));
  useEffect(() => {
    if (!active) return;
    const own = layer.current!;
    layers.push(own);
    const keep = () => {
      if (layers.at(-1) !== own || own.contains(document.activeElement)) return;
      nameByTitle(own);
      own.focus({ preventScroll: true });
    };
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(keep);
    });
    document.addEventListener('focusin', keep);
    return () => {
      cancelAnimationFrame(frame);
      document.removeEventListener('focusin', keep);
      layers.splice(layers.indexOf(own), 1);
      requestAnimationFrame(() => {
        const isLost = document.activeElement === document.body || document.activeElement === own;
        if (isLost && before instanceof HTMLElement) before.focus({ preventScroll: true });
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

export const skippedByKeys = { tabIndex: -1 } as const;
