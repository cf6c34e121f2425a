import { type ReactNode } from 'react';
import { View } from 'react-native';

import { type Pane, type PanePosition, usePanePosition } from './use-pane';

interface PanePartProps {
  pane: Pane;
  /** Where the pane is while this part is in front. */
  at: PanePosition;
  children: ReactNode;
}

/** The page behind the other one is not read out, nor can it be touched. */
export function PanePart({ pane, at, children }: PanePartProps) {
  const inFront = usePanePosition(pane) === at;
  return (
    <View
      aria-hidden={!inFront}
      importantForAccessibility={inFront ? 'auto' : 'no-hide-descendants'}
      pointerEvents={inFront ? 'box-none' : 'none'}
      style={{ flex: 1 }}
    >
      {children}
    </View>
  );
}
