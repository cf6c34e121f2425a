import { useState } from 'react';

import { useHandler } from '@/lib/use-handler';

const FAR = 72;
/** Wheel events closer than this belong to one movement, which may only be running out. */
const PAUSE_MS = 200;

/** Whether everything that scrolls under the pointer is at its top. */
function isAtTop(from: EventTarget, within: EventTarget): boolean {
  for (let at = from as Element | null; at && at !== within; at = at.parentElement) {
    if (at.scrollTop > 0) return false;
  }
  return true;
}

function watchPulls(onPull: () => void) {
  let startY: number | null = null;
  let wheelAt = 0;
  let pulled: number | null = null;
  return {
    onTouchStart({ target, currentTarget, touches }: React.TouchEvent) {
      startY = isAtTop(target, currentTarget) ? touches[0].clientY : null;
    },
    onTouchMove({ touches }: React.TouchEvent) {
      if (startY === null || touches[0].clientY - startY < FAR) return;
      startY = null;
      onPull();
    },
    onWheel({ target, currentTarget, deltaY, timeStamp }: React.WheelEvent) {
      const begins = timeStamp - wheelAt > PAUSE_MS;
      wheelAt = timeStamp;
      if (begins) pulled = isAtTop(target, currentTarget) ? 0 : null;
      if (pulled === null) return;
      pulled = deltaY < 0 ? pulled - deltaY : 0;
      if (pulled < FAR) return;
      pulled = null;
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
