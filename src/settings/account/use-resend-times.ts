import { useEffect, useState } from 'react';

import { isRecent } from '@/lib/is-recent';

/** How long to wait before the next code, if the service doesn't say. */
const USUAL_SECONDS = 60;

/** When a code was sent, and how long the user has to wait for another one. */
interface Sent {
  at: number;
  ms: number;
}

/** When each address may be sent another code. */
export function useResendTimes() {
  const [sent, setSent] = useState<Record<string, Sent>>({});
  const [now, setNow] = useState(0);
  const counts = Object.values(sent).some(({ at, ms }) => isRecent(at, ms, now));
  useEffect(() => {
    if (!counts) return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [counts]);
  return {
    secondsFor(address: string) {
      const { at, ms } = sent[address] ?? { at: 0, ms: 0 };
      return isRecent(at, ms, now) ? Math.ceil((at + ms - now) / 1000) : 0;
    },
    sentTo(address: string, seconds?: number) {
      const at = Date.now();
      setNow(at);
      setSent((before) => ({
        ...before,
        [address]: { at, ms: (seconds || USUAL_SECONDS) * 1000 },
      }));
    },
  };
}
