import { createContext, type RefObject } from 'react';

/** A closing sheet keeps its fields for a moment: whatever is pressed there no longer counts. */
export const SheetOpen = createContext<RefObject<boolean>>({ current: true });
