import { useEffect, useState } from 'react';

/** Where the service doesn't say. */
const USUAL_SECONDS = 60;

/** When each address may be sent another code. */
export function useResendTimes() {
  const [until, setUntil] = useState<Record<string, number>>({});
  const [now, setNow] = useState(0);
  const counts = Object.values(until).some((time) => time > now);
  useEffect(() => {
    if (!counts) return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [counts]);
  return {
    secondsFor: (address: string) => Math.max(0, Math.ceil(((until[address] ?? 0) - now) / 1000)),
    sentTo(address: string, seconds?: number) {
      const sent = Date.now();
      setNow(sent);
      setUntil((before) => ({ ...before, [address]: sent + (seconds || USUAL_SECONDS) * 1000 }));
    },
  };
}
