import { type ReactNode } from 'react';
import { Modal } from 'react-native';

export interface WindowLayerProps {
  onBack: () => void;
  /** False once the layer is closing and only waits until its content has moved away. */
  open: boolean;
  children: ReactNode;
}

/** A layer over the whole app. It appears at once; its content brings its own motion. */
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
