import { useEffect, useRef, useState } from 'react';

import { copyText } from '@/platform/clipboard';

const SHOWN_MS = 1800;

/**
 * Copies a text, and says for a moment which one it was. If copying is refused, nothing is said.
 */
export function useCopied<What extends string>() {
  const [copied, setCopied] = useState<What | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  return {
    copied,
    copy(what: What, text: string) {
      copyText(text).then(
        () => {
          setCopied(what);
          clearTimeout(timer.current);
          timer.current = setTimeout(() => setCopied(null), SHOWN_MS);
        },
        () => undefined,
      );
    },
  };
}
