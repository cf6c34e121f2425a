import { createContext } from 'react';

/** Whoever opens sheets hears so that one is gone, whatever the sheet itself does then. */
export const SheetClosed = createContext<() => void>(() => {});
