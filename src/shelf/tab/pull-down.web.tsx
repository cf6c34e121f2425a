import { useState } from 'react';

import { useHandler } from '@/lib/use-handler';

import { isAtTop } from './at-top';

const FAR = 72;

function watchPulls(onPull: () => void) {
  let startY: number | null = null;
  return {
    onTouchStart({ target, currentTarget, touches }: React.TouchEvent) {
      startY = isAtTop(target, currentTarget) ? touches[0].clientY : null;
    },
    onTouchMove({ touches }: React.TouchEvent) {
      if (startY === null || touches[0].clientY - startY < FAR) return;
      startY = null;
      onPull();
    },
  };
}

/** A list in the browser never goes past its top: the pull is seen from around it. */
export function usePullDown(onPull: () => void) {
  const latest = useHandler(onPull);
  const [around] = useState(() => watchPulls(latest));
  return { around, list: (_top: number) => ({}) };
}
