import { type AuthConfig } from '@/api/wire/auth';

/** What the user signs in with. */
export type AddressKind = 'email' | 'phone';

export const normalAddress = (kind: AddressKind, typed: string): string =>
  kind === 'email' ? typed.trim().toLowerCase() : typed.trim();

export const isAddress = (kind: AddressKind, address: string): boolean =>
  (kind === 'email' ? /^[^\s@]+@[^\s@.][^\s@]*\.[^\s@]*[^\s@.]$/ : /^1[3-9]\d{9}$/).test(address);

/** Whether the service can send codes to such addresses. Until the phone knows, it assumes so. */
export const takesCodes = (kind: AddressKind, config: AuthConfig | null): boolean =>
  !config || !!config[kind === 'email' ? 'email_reset_enabled' : 'sms_enabled'];
