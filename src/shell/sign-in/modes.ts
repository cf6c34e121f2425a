import { type AuthConfig } from '@/api/auth-config';
import { isCN } from '@/constants/edition';

export type Mode = 'sms' | 'password' | 'register' | 'reset';

/** How the page begins. Most people who have an invitation have no account yet. */
export const firstMode = (invite: string): Mode =>
  isCN ? 'sms' : invite ? 'register' : 'password';

/** The modes that can make a new account, and so need the agreement. */
export const signsUp = (mode: Mode): boolean => mode === 'sms' || mode === 'register';

/**
 * The mode that fits what the service offers. Text messages come before the password in China,
 * unless the user has chosen the password by hand.
 */
export function adoptMode(mode: Mode, config: AuthConfig, chosenByHand: boolean): Mode {
  const { sms_enabled: sms, region, require_phone_on_register: phoneOnly } = config;
  if (mode === 'sms') return sms ? 'sms' : 'password';
  if (mode === 'password') return sms && region === 'cn' && !chosenByHand ? 'sms' : 'password';
  if (mode === 'register' && phoneOnly) return sms ? 'sms' : 'password';
  return mode;
}
