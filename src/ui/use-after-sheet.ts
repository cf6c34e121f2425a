import { useRef } from 'react';

/** What a sheet has asked for, such as a page or the next sheet, happens once it is gone. */
export function useAfterSheet() {
  const next = useRef<(() => void) | null>(null);
  return {
    then: (act: () => void) => void (next.current = act),
    onClosed() {
      const act = next.current;
      next.current = null;
      act?.();
    },
  };
}
