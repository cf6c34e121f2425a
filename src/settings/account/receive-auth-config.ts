import { type Dispatch, type SetStateAction } from 'react';

import { authConfig, cachedAuthConfig } from '@/api/auth-config';
import { type AuthConfig } from '@/api/wire/auth';

/** Hands over what the phone has kept, then what the service says: that holds, whichever is first. */
export function receiveAuthConfig(set: Dispatch<SetStateAction<AuthConfig | null>>): void {
  cachedAuthConfig().then(
    (kept) => kept && set((fresh) => fresh ?? kept),
    () => undefined,
  );
  authConfig().then(
    (fresh) => fresh && set(fresh),
    () => undefined,
  );
}
