import { digitsIn } from './digits';

/** An address as typed on any keyboard: full-width characters become plain, spaces go. */
export const normAccount = (text: string): string =>
  text.normalize('NFKC').replace(/。/g, '.').replace(/\s+/g, '');

/** Asked of new passwords only. */
export const pwdOk = (password: string): boolean =>
  password.length >= 8 && [/[A-Z]/, /[a-z]/, /[0-9]/].every((kind) => kind.test(password));

/**
 * What somebody types or pastes as a phone number, without all that stands around it; each begins with 1.
 * The country's code only stands in what is too long: 186 1… begins with 86 while its first digit is corrected.
 */
export const phoneDigits = (text: string): string =>
  digitsIn(text)
    .replace(/^(?=\d{12})(00)?(86)?0?(?=1)/, '')
    .slice(0, 11);

export const isPhone = (text: string): boolean => /^1[3-9]\d{9}$/.test(text.trim());
