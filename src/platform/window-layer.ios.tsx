import { useEffect, useState } from 'react';
import { Modal } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';

import { type WindowLayerProps } from './window-layer';

let open = 0;

/**
 * iOS refuses to open a modal window while another one is open or still closing. So only the first
 * layer is a modal, and further ones lie over the whole window instead. The first one can't do
 * that, since the system's share sheet would open below it.
 */
export function WindowLayer({ children }: WindowLayerProps) {
  const [isFirst] = useState(() => open === 0);
  useEffect(() => {
    open += 1;
    return () => void (open -= 1);
  }, []);
  if (!isFirst) return <FullWindowOverlay>{children}</FullWindowOverlay>;
  return (
    <Modal transparent animationType="none">
      {children}
    </Modal>
  );
}
