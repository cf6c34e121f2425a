import { digitsIn, plainDigits } from './digits';

/**
 * Cleans up an e-mail address or phone number: wide characters and other scripts' digits become plain;
 * spaces go, and so do unseen signs and the end of the sentence that it was copied from.
 */
export const normAccount = (text: string): string =>
  plainDigits(text)
    .replace(/。/g, '.')
    .replace(/[\s\p{Cf}]+/gu, '')
    .replace(/[.,;:!?]+$/, '');

/** The rules for a new password. Signing in doesn't check them. */
export const pwdOk = (password: string): boolean =>
  password.length >= 8 && [/[A-Z]/, /[a-z]/, /[0-9]/].every((kind) => kind.test(password));

/**
 * The digits of a Chinese mobile number, which begins with 1, out of what somebody types or pastes.
 * The country's code 86 is only cut off if there are more than eleven digits: while the first digit
 * of 186 1… is being corrected, the rest begins with 86 as well.
 */
export const phoneDigits = (text: string): string =>
  digitsIn(text)
    .replace(/^(?=\d{12})(00)?(86)?0?(?=1)/, '')
    .slice(0, 11);

export const isPhone = (text: string): boolean => /^1[3-9]\d{9}$/.test(text.trim());
