import { type ReactNode } from 'react';

/** Only needed in browsers, which may translate the page. */
export const inOwnElements = (children: ReactNode): ReactNode => children;
