import { useEffect, useState } from 'react';

import { useIsGuest } from './guest';
import { currentToken, subscribeAuth } from './token';

/** Whether there is a family to show, a guest's sample family too; null until that is known. */
export function useSignedIn(): boolean | null {
  const guest = useIsGuest();
  const [signedIn, setSignedIn] = useState<boolean | null>(() => (currentToken() ? true : null));
  useEffect(() => subscribeAuth(setSignedIn), []);
  return guest || signedIn;
}
