import { useEffect, useRef } from 'react';
import { createPortal } from 'react-dom';

import { onBack as listenToBack } from './back';
import { useOwnFocus } from './own-focus';
import { type WindowLayerProps } from './window-layer';

/**
 * Doesn't use React Native Web's own Modal. That one sets the focus before the first frame, for
 * which the browser must measure the whole page, and the layer would appear late.
 */
export function WindowLayer({ onBack, open, children }: WindowLayerProps) {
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
  const own = useOwnFocus(true);
  return createPortal(
    <div {...own} style={COVERS_ALL}>
      {children}
    </div>,
    document.body,
  );
}

const COVERS_ALL = { position: 'fixed', inset: 0, zIndex: 9999, outline: 'none' } as const;
