import { type ReactNode } from 'react';
import { View } from 'react-native';

import { useOutOfReach } from '@/platform/out-of-reach';

import { type Pane, type PanePosition, usePanePosition } from './use-pane';

interface PanePartProps {
  pane: Pane;
  /** Where the pane is while this part is in front. */
  at: PanePosition;
  children: ReactNode;
}

/** One of the two pages. Touches, keys and screen readers only reach it while it is in front. */
export function PanePart({ pane, at, children }: PanePartProps) {
  const inFront = usePanePosition(pane) === at;
  return (
    <View {...useOutOfReach(!inFront, true)} style={{ flex: 1 }}>
      {children}
    </View>
  );
}
