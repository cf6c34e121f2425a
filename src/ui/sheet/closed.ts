import { createContext } from 'react';

/** Called when a sheet inside this context is gone, in addition to the sheet's own `onClosed`. */
export const SheetClosed = createContext<() => void>(() => {});
