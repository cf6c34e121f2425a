import { ApiError } from './errors';
import { get, post } from './request';
import { type ReauthChannel, type ReauthProof, type ReauthState } from './wire/auth';

export type * from './wire/auth';

const CHANNELS: unknown[] = ['password', 'sms', 'email'] satisfies ReauthChannel[];

/** Reads from the service's refusal in which ways the user can confirm who they are. */
export function reauthFromError(error: unknown): ReauthState {
  const { channels, targets } = error instanceof ApiError ? error.params : {};
  const masked = (targets ?? {}) as Record<string, unknown>;
  const text = (value: unknown) => (typeof value === 'string' ? value : undefined);
  return {
    channels: Array.isArray(channels) ? channels.filter((one) => CHANNELS.includes(one)) : [],
    targets: { sms: text(masked.sms), email: text(masked.email) },
  };
}

/**
 * How the user can confirm who they are. A service that answers 404 never asks for that, so there
 * is nothing to confirm.
 */
export const reauthState = (): Promise<ReauthState> =>
  get<ReauthState>('/auth/reauth', 15_000).catch((error) => {
    if (!(error instanceof ApiError) || error.status !== 404) throw error;
    return { fresh: true, channels: [], targets: {} };
  });

export const requestReauthCode = (channel: 'sms' | 'email') =>
  post<{ resend_after?: number; dev_code?: string }>('/auth/reauth/code', { channel }, 30_000);

export const reauth = (proof: ReauthProof) =>
  post('/auth/reauth', 'code' in proof ? { ...proof, code: proof.code.trim() } : proof, 30_000);
