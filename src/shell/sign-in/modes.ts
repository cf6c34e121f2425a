import { type AuthConfig } from '@/api/auth-config';
import { isCN } from '@/constants/edition';

export type Mode = 'sms' | 'password' | 'register' | 'reset';

/** Most who are invited have no account yet. */
export const firstMode = (invite: string): Mode =>
  isCN ? 'sms' : invite ? 'register' : 'password';

/** The modes that make an account, and so need the agreement. */
export const signsUp = (mode: Mode): boolean => mode === 'sms' || mode === 'register';

/** The mode that the service's settings leave to the user; a mode chosen by hand stays. */
export function adoptMode(mode: Mode, config: AuthConfig, chosenByHand: boolean): Mode {
  const { sms_enabled: sms, region, require_phone_on_register: phoneOnly } = config;
  if (mode === 'sms') return sms ? 'sms' : 'password';
  if (mode === 'password') return sms && region === 'cn' && !chosenByHand ? 'sms' : 'password';
  if (mode === 'register' && phoneOnly) return sms ? 'sms' : 'password';
  return mode;
}
