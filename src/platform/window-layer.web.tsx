import { type RefObject, useEffect, useRef } from 'react';
import { createPortal } from 'react-dom';

import { onBack as listenToBack } from './back';
import { type WindowLayerProps } from './window-layer';

/** React Native Web's own Modal measures the page for the focus before the first frame. */
export function WindowLayer({ onBack, open, children }: WindowLayerProps) {
  const layer = useRef<HTMLDivElement>(null);
  const latest = useRef(onBack);
  useEffect(() => {
    latest.current = onBack;
  });
  useEffect(() => {
    if (!open) return;
    return listenToBack(() => {
      latest.current();
      return true;
    });
  }, [open]);
  useFocusWithin(layer);
  return createPortal(
    <div ref={layer} role="dialog" aria-modal tabIndex={-1} style={COVERS_ALL}>
      {children}
    </div>,
    document.body,
  );
}

const COVERS_ALL = { position: 'fixed', inset: 0, zIndex: 9999, outline: 'none' } as const;

const layers: HTMLElement[] = [];

/** The keyboard stays in the layer on top, and returns to where it was before. */
function useFocusWithin(layer: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const own = layer.current!;
    const before = document.activeElement;
    layers.push(own);
    const keep = () => {
      if (layers.at(-1) === own && !own.contains(document.activeElement))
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
        if (before instanceof HTMLElement && document.activeElement === document.body)
          before.focus({ preventScroll: true });
      });
    };
  }, [layer]);
}
