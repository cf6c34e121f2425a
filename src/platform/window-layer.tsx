import { type ReactNode } from 'react';
import { Modal } from 'react-native';

export interface WindowLayerProps {
  onBack: () => void;
  /** False while it only waits for its content to leave. */
  open: boolean;
  children: ReactNode;
}

/** A layer over the whole app, bare: what stands in it brings its own motion. */
export const WindowLayer = ({ onBack, open, children }: WindowLayerProps) => (
  <Modal
    transparent
    statusBarTranslucent
    navigationBarTranslucent
    animationType="none"
    onRequestClose={() => open && onBack()}
  >
    {children}
  </Modal>
);
