import { useEffect, useState } from 'react';

import { subscribeGuest } from './guest';
import { subscribeAuth } from './token';

/** Whether somebody uses the app, a guest included; null until that is known. */
export function useSignedIn(): boolean | null {
  const [signedIn, setSignedIn] = useState<boolean | null>(null);
  const [guest, setGuest] = useState<boolean | null>(null);
  useEffect(() => {
    const leave = [subscribeAuth(setSignedIn), subscribeGuest(setGuest)];
    return () => leave.forEach((end) => end());
  }, []);
  if (signedIn || guest) return true;
  return signedIn === null || guest === null ? null : false;
}
