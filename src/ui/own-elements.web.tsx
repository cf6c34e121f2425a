import { Children, type ReactNode } from 'react';

/**
 * Gives each of several texts in a row an element of its own. When a browser translates the page, it
 * replaces its texts. React would go on changing the ones that are gone, unless a text is alone in
 * its element.
 */
export const inOwnElements = (children: ReactNode): ReactNode =>
  Array.isArray(children)
    ? Children.map(children, (part: ReactNode) =>
        typeof part === 'string' || typeof part === 'number' ? <span>{part}</span> : part,
      )
    : children;
