import { createContext, type RefObject } from 'react';

/**
 * Whether the sheet around a field is still open. While it closes, its fields can still be seen,
 * but Enter must not submit them any more.
 */
export const SheetOpen = createContext<RefObject<boolean>>({ current: true });
