import { type RefObject } from 'react';
import { type View } from 'react-native';

import { type Pane } from './use-pane';

/** Phones are touched. */
export function useMouse(_page: RefObject<View | null>, _pane: Pane): void {}
