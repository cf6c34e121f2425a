import { isOnline } from '@/platform/network';
import { UnreadablePicture } from '@/platform/unreadable-picture';
import { currentStrings } from '@/strings';

import { type ErrorBody } from './wire/auth';

/** A request that failed. `message` is for the user; status 0: the service has not answered. */
export class ApiError extends Error {
  constructor(
    readonly status: number,
    message: string,
    /**
     * `offline`, `connection-lost`, or `stranger` if a proxy or the like has refused the request.
     * If the service has refused the session, its reason for that.
     */
    readonly reason: string | null = null,
    readonly code: string | null = null,
    readonly params: Record<string, unknown> = {},
  ) {
    super(message);
  }

  get isAuthError(): boolean {
    return this.status === 401;
  }

  /**
   * The user is still signed in, but doesn't belong to this phone's family any more, or the session
   * is for another family by now.
   */
  get familyGone(): boolean {
    return this.isAuthError && this.reason === 'family-gone';
  }
}

const hasStatus = (error: unknown, ...statuses: number[]) =>
  error instanceof ApiError && statuses.includes(error.status);

/**
 * The service has refused the request, and would refuse it again. That isn't so after a lost
 * connection, with an overloaded service, with a session that has ended, or while the user waits to
 * be let into the family: then the same request may succeed later.
 */
export const isFinal = (error: unknown): boolean =>
  error instanceof ApiError &&
  error.status >= 400 &&
  error.status < 500 &&
  ![401, 408, 429].includes(error.status) &&
  error.code !== 'pending_member';

/** What was asked for does not exist, and asking again will not help. */
export const isDefinitiveMiss = (error: unknown): boolean => hasStatus(error, 404, 410);
export const isQuotaRefusal = (error: unknown): boolean => hasStatus(error, 429);
export const isConnectionLost = (error: unknown): boolean =>
  hasStatus(error, 0) && (error as ApiError).reason === 'connection-lost';
/**
 * Nothing reaches the service at the moment. False if a proxy or the like has refused the request
 * (`stranger`), since it may let other requests pass.
 */
export const isCutOff = (error: unknown): boolean =>
  hasStatus(error, 0) && (error as ApiError).reason !== 'stranger';
/** The user has to confirm who they are first. */
export const isReauthRequired = (error: unknown): boolean =>
  hasStatus(error, 403) && (error as ApiError).code === 'reauth_required';

/** How the platforms word a lost connection; iOS does so in the phone's language. */
const LOST =
  /connection was lost|connection abort|connection reset|socket closed|end of stream|网络连接已中断|-1005\b/i;
const OFFLINE =
  /offline|not connected to the internet|network is unreachable|断开与互联网的连接|-1009\b/i;
const TIMED_OUT = /timed out|timeout|请求超时|-1001\b/i;

function messageOf(error: unknown): string {
  const { message } = Object(error) as { message?: unknown };
  return typeof message === 'string' ? message : String(error);
}

export const connectionLost = () =>
  new ApiError(0, currentStrings().errors.connectionLost, 'connection-lost');
export const timedOut = () => new ApiError(0, currentStrings().errors.timedOut);
export const unreachable = (server: string) =>
  new ApiError(0, currentStrings().errors.unreachable(server));

/** The error for a request that has failed on its way, with a text for the user. */
export async function networkError(server: string, failure: unknown): Promise<ApiError> {
  const message = messageOf(failure);
  console.warn('[api] network error:', message);
  const { errors } = currentStrings();
  if (LOST.test(message)) return connectionLost();
  if (OFFLINE.test(message)) return new ApiError(0, errors.offline, 'offline');
  if (TIMED_OUT.test(message)) return timedOut();
  // Phones and browsers often say no more than that the request failed.
  const online = await isOnline().catch(() => true);
  return online ? unreachable(server) : new ApiError(0, errors.offline, 'offline');
}

/**
 * From this status on, a proxy says that the service behind it is away, for example during an update.
 * Tunnels have statuses of their own for that, up to 530.
 */
const AWAY = 502;

/**
 * The error for an answer whose status says no. The service always gives a code or a reason with
 * it. Without one, the answer comes from a proxy or a hotspot, so the status becomes 0: the service
 * has not answered.
 */
export function refusal(status: number, body: unknown, reason: string | null): ApiError {
  const { detail, code: why, params } = (body ?? {}) as ErrorBody;
  // The app has sent its token, so a proxy must have dropped it. The session is still valid.
  if (why === 'auth_missing') return refusal(status, null, null);
  const code = typeof why === 'string' && why ? why : null;
  const isOurs = Boolean(code || reason);
  const isRecord = typeof params === 'object' && params !== null && !Array.isArray(params);
  return new ApiError(
    isOurs ? status : 0,
    typeof detail === 'string' && detail ? detail : currentStrings().errors.requestFailed(status),
    isOurs || status >= AWAY ? reason : 'stranger',
    code,
    isRecord ? params : {},
  );
}

type ErrorText = string | ((params: Record<string, unknown>) => string);

function textOfCode(code: string, params: Record<string, unknown>): string | null {
  const texts = currentStrings().serverErrors as Record<string, unknown>;
  if (!Object.hasOwn(texts, code)) return null;
  const text = texts[code] as ErrorText;
  return typeof text === 'string' ? text : text(params);
}

/**
 * How a full device shows in an error: with SQLite, with SQLite in Firefox, on a phone that can't
 * write a file, in a browser, and in Chrome's own database.
 */
const FULL =
  /disk is full|disk I\/O error|no space left on device|QuotaExceededError|disk full|full disk/i;

/** What to tell the user about any failure. */
export function errorText(error: unknown): string {
  if (error instanceof UnreadablePicture) return currentStrings().coverUpload.processFail;
  if (FULL.test(messageOf(error))) return currentStrings().errors.deviceFull;
  const known = error instanceof ApiError && error.code && textOfCode(error.code, error.params);
  return known || messageOf(error);
}

/** What to tell the user about a cover that could not be identified. */
export const coverJobErrorText = (job: {
  error_code?: string | null;
  error?: string | null;
}): string => (job.error_code && textOfCode(job.error_code, {})) || (job.error ?? '');
