import { useLayoutEffect, useRef } from 'react';

/** Scrolls up whenever `content` changes, so that a new list, for example, begins at the top. */
export function useBackToTop(content: string, scrollUp: () => void): void {
  const shown = useRef(content);
  useLayoutEffect(() => {
    if (shown.current === content) return;
    shown.current = content;
    scrollUp();
  }, [content, scrollUp]);
}
