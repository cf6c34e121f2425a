/*
 * Wraps the service's requests about the user's account: codes, bound phone and email, signed-in
 * devices, names and pictures. Those that must work before sign-in go through `ask`, which
 * switches `auth` off; the others use the plain helpers. Nothing is kept here, and no error is
 * caught, so callers have to handle failures.
 */
import { orSync } from './or-sync';
import { get, path, post, remove, request } from './request';
import { uploadTimeoutMs } from './uploads';
import { type CodeAnswer, type DeactivationInfo, type LoginSession } from './wire/auth';

export type { CodeAnswer, DeactivationInfo, LoginSession } from './wire/auth';

/** For requests that also work while signed out. */
const ask = <T>(to: string, body: object) =>
  request<T>(to, { method: 'POST', body, auth: false, timeoutMs: 30_000 });

export const sendRegisterCode = (email: string) =>
  ask<CodeAnswer>('/auth/register/code', { email });

export const requestPasswordReset = (account: string) =>
  ask<CodeAnswer>('/auth/reset/code', { account });

/**
 * Binding adds a number to the account in use, so it goes through `post` and not `ask`. Without a
 * `purpose` the code is for signing in.
 */
export const sendSmsCode = (phone: string, purpose: 'login' | 'bind' = 'login') =>
  purpose === 'bind'
    ? post<CodeAnswer>('/auth/sms/code', { phone, purpose }, 30_000)
    : ask<CodeAnswer>('/auth/sms/code', { phone, purpose });

export const sendEmailBindCode = (email: string) =>
  post<CodeAnswer>('/auth/email/code', { email }, 30_000);

export const bindPhone = (phone: string, code: string) =>
  post<{ phone: string }>('/auth/bind-phone', { phone, code });

export const bindEmail = (email: string, code: string) =>
  post<{ email: string }>('/auth/bind-email', { email, code });

/**
 * An empty answer, or one without `sessions`, gives an empty list, so callers needn't check for
 * null.
 */
export const listSessions = async (): Promise<LoginSession[]> =>
  (await get<{ sessions?: LoginSession[] } | null>('/auth/sessions', 15_000))?.sessions ?? [];

export const revokeSession = (sessionId: string) =>
  post(path`/auth/sessions/${sessionId}/revoke`, undefined, 15_000);

/** Signs out the user's other devices, and returns how many there were. */
export const revokeOtherSessions = async (): Promise<number> =>
  (await post<{ revoked?: number } | null>('/auth/sessions/revoke-others', undefined, 15_000))
    ?.revoked ?? 0;

export const fetchDeactivation = () => get<DeactivationInfo>('/me/deactivation', 15_000);

/**
 * The parameter can't share the field's name, as `public` is a reserved word in modules.
 */
export const setNamePublic = (isPublic: boolean) =>
  post('/me/name-public', { public: isPublic }, 15_000);

export const setDisplayName = (name: string) => post('/me/display-name', { name });

interface AvatarAnswer {
  avatar_url?: string | null;
}

/**
 * An empty string removes the picture just as null does. The time allowed for an upload is worked
 * out from the image.
 */
const setAvatar = (to: string, image: string | null) =>
  image
    ? post<AvatarAnswer>(to, { image_base64: image }, uploadTimeoutMs([image]))
    : remove<AvatarAnswer>(to);

/** Null removes the picture. */
export const setMyAvatar = (image: string | null) => setAvatar('/me/avatar', image);

/**
 * Null removes the picture here too.
 */
export const setChildAvatar = (childId: string, image: string | null) =>
  orSync(setAvatar(path`/children/${childId}/avatar`, image));
