/*
 * Holds one short text and the timer that clears it.
 */
import { useEffect, useState } from 'react';

const TIP_MS = 2200;

/** A few words that disappear by themselves. */
export function useTip() {
  // An object, not the bare text, so that the same words shown again are a new state and restart
  // the time.
  const [shown, setShown] = useState<{ text: string } | null>(null);
  useEffect(() => {
    if (!shown) return;
    const timer = setTimeout(() => setShown(null), TIP_MS);
    return () => clearTimeout(timer);
  }, [shown]);
  const [showTip] = useState(() => (text: string) => setShown({ text }));
  return { tip: shown?.text ?? null, showTip };
}
