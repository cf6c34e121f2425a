import { type RefObject } from 'react';
import { type View } from 'react-native';

import { type Pane } from './use-pane';

/** Does nothing on phones, which are used by touch. */
export function useMouse(_page: RefObject<View | null>, _pane: Pane): void {}
