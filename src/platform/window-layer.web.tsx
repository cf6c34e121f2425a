import { useEffect, useRef } from 'react';
import { Modal } from 'react-native';

import { onBack as listenToBack } from './back';
import { type WindowLayerProps } from './window-layer';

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
  return (
    <Modal transparent animationType="none">
      {children}
    </Modal>
  );
}
