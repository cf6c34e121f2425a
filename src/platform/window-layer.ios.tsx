import { useEffect, useState } from 'react';
import { Modal } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';

import { type WindowLayerProps } from './window-layer';

let open = 0;

/**
 * iOS refuses a modal window while another one is there, also while that one leaves: a later layer
 * lies over the window itself. The first one doesn't, as the system's share sheet would come out
 * below it.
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
