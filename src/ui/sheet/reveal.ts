import { createContext } from 'react';
import { type View } from 'react-native';

/** Scrolls a sheet's body to something in it. */
export const RevealInSheet = createContext<(part: Pick<View, 'measureLayout'>) => void>(() => {});
