import { useRef } from 'react';

/** Puts off what was chosen in a sheet, such as opening another page, until the sheet is gone. */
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
