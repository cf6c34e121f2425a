import { digitsIn } from './digits';

/** An address as typed on any keyboard: full-width characters become plain, spaces go. */
export const normAccount = (text: string): string =>
  text
    .replace(/[\uFF01-\uFF5E]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    .replace(/[。｡]/g, '.')
    .replace(/[\s\u3000]+/g, '');

/** Asked of new passwords only. */
export const pwdOk = (password: string): boolean =>
  password.length >= 8 && [/[A-Z]/, /[a-z]/, /[0-9]/].every((kind) => kind.test(password));

/** What somebody types or pastes as a phone number, without all that stands around it. */
export const phoneDigits = (text: string): string =>
  digitsIn(normAccount(text).replace(/^(\+|00)86/, ''), 11);

export const isPhone = (text: string): boolean => /^1[3-9]\d{9}$/.test(text.trim());
