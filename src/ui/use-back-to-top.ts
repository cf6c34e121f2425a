import { useLayoutEffect, useRef } from 'react';

/** Scrolls up whenever something else is shown: what was searched for begins at the top. */
export function useBackToTop(content: string, scrollUp: () => void): void {
  const shown = useRef(content);
  useLayoutEffect(() => {
    if (shown.current === content) return;
    shown.current = content;
    scrollUp();
  }, [content, scrollUp]);
}
