/*
 * Requests a pairing code for a child as soon as the hook mounts and again on renewal, and ticks a
 * clock so that the caller can tell the time left from `expiresAt` and `now`. The requests and the
 * cleanup share one counter, by which late answers are recognised and dropped.
 */
import { useEffect, useRef, useState } from 'react';

import { ApiError, errorText } from '@/api/errors';
import { createChildPairCode } from '@/api/family';
import { useHandler } from '@/lib/use-handler';

interface ShownCode {
  code: string;
  /** In seconds. */
  lifetime: number;
  expiresAt: number;
}

export interface PairCodeState {
  code: ShownCode | null;
  error: string | null;
  now: number;
  renew: () => void;
}

/** The code that makes another device the child's own; the newest request decides what is shown. */
export function usePairCode(childId: string, onConsentRequired?: () => void): PairCodeState {
  const [code, setCode] = useState<ShownCode | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [now, setNow] = useState(Date.now);
  const asked = useRef(0);

  const renew = useHandler(async () => {
    const mine = ++asked.current;
    const isNewest = () => mine === asked.current;
    setCode(null);
    setError(null);
    try {
      const { code: digits, expires_in: seconds } = await createChildPairCode(childId);
      if (!isNewest()) return;
      // The ticking clock may lag by almost a second, and a fresh code would then seem to last
      // longer than its lifetime.
      setNow(Date.now());
      setCode({
        code: digits,
        lifetime: Math.max(1, seconds),
        expiresAt: Date.now() + seconds * 1000,
      });
    } catch (failure) {
      if (!isNewest()) return;
      const needsConsent = failure instanceof ApiError && failure.status === 409;
      if (needsConsent && onConsentRequired) onConsentRequired();
      else setError(errorText(failure));
    }
  });

  useEffect(() => {
    void renew();
    const clock = setInterval(() => setNow(Date.now()), 1000);
    return () => {
      clearInterval(clock);
      // Outdates a request still under way, so its answer changes nothing after unmounting.
      asked.current += 1;
    };
  }, [renew]);

  return { code, error, now, renew: () => void renew() };
}
