import { type Dispatch, type SetStateAction } from 'react';

import { authConfig, cachedAuthConfig } from '@/api/auth-config';
import { type AuthConfig } from '@/api/wire/auth';

/**
 * Hands over the service's settings: first those that the phone has stored, then the present ones.
 * If the service answers first, the stored ones are left out.
 */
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
