import { useEffect, useState } from 'react';

import { keyboardHeight, watchKeyboard } from '@/platform/keyboard';

/** 0 while the soft keyboard is hidden, and while not enabled. */
export function useKeyboardHeight(enabled = true): number {
  const [height, setHeight] = useState(keyboardHeight);
  useEffect(() => (enabled ? watchKeyboard(setHeight) : undefined), [enabled]);
  return enabled ? height : 0;
}
