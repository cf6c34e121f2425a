import { useState } from 'react';

import { useHandler } from '@/lib/use-handler';

import { isAtTop } from './at-top';

const FAR = 72;
/** After so many pixels it is clear whether the finger moves down or sideways. */
const CLEAR = 12;

function watchPulls(onPull: () => void) {
  let start: { x: number; y: number; isClear: boolean } | null = null;
  const forget = () => void (start = null);
  return {
    onTouchStart({ target, currentTarget, touches }: React.TouchEvent) {
      const { clientX: x, clientY: y } = touches[0];
      start = isAtTop(target, currentTarget) ? { x, y, isClear: false } : null;
    },
    onTouchMove({ touches }: React.TouchEvent) {
      if (!start) return;
      const down = touches[0].clientY - start.y;
      const aside = Math.abs(touches[0].clientX - start.x);
      if (!start.isClear && Math.max(Math.abs(down), aside) > CLEAR) {
        if (down <= aside) return forget();
        start.isClear = true;
      }
      if (down < FAR) return;
      forget();
      onPull();
    },
    onTouchEnd: forget,
    onTouchCancel: forget,
  };
}

/** In a browser, a list can't be pulled past its top. So the view around it watches the finger. */
export function usePullDown(onPull: () => void) {
  const latest = useHandler(onPull);
  const [around] = useState(() => watchPulls(latest));
  return { around, list: (_top: number) => ({}) };
}
