/*
 * Tests the text rules for accounts, phone numbers and passwords, and how adoptMode fits the
 * sign-in mode to a service's config. The last test needs a running test service, whose address
 * has to be set before authConfig asks it.
 */
import { serviceForTest } from '../../../tests/support/service';

import { authConfig } from '@/api/auth-config';
import { setServerUrl } from '@/api/server';
import { isPhone, normAccount, phoneDigits, pwdOk } from '@/lib/account-text';

import { adoptMode, type Mode } from './modes';

// Full-width letters, the ideographic full stop, spaces, invisible marks and a trailing dot must
// all make no difference.
test('an address is the same however it was typed', () => {
  expect(normAccount(' ｍａ@ｂｏｏｋ。ｃｏｍ　')).toBe('ma@book.com');
  expect(normAccount('\u202amum@example.com\u200b.')).toBe('mum@example.com');
  expect(normAccount('139 0000\u30001111')).toBe('13900001111');
});

// The first row has eight characters with upper case, lower case and digits. Each other row breaks
// one of these rules.
test.each([
  ['Kpt70419', true],
  ['Kpt7041', false],
  ['kpt70419', false],
  ['KPT70419', false],
  ['Kptabcde', false],
])('new password %s', (password, ok) => expect(pwdOk(password)).toBe(ok));

// Outer spaces are allowed, but a country code is not: phoneDigits has to remove it first.
test.each([
  [' 13900001111 ', true],
  ['12900001111', false],
  ['1390000111', false],
  ['+8613900001111', false],
])('phone number %s', (phone, ok) => expect(isPhone(phone)).toBe(ok));

test.each([
  '139 0000 1111',
  '+86 139-0000-1111',
  '００８６１３９００００１１１１',
  '13900001111#2',
  '(+86)139 0000 1111',
  '+86 (0)139 0000 1111',
  '\u202a+8613900001111\u202c',
])('pasted as %s', (text) => expect(phoneDigits(text)).toBe('13900001111'));

// With 86 taken for the country code, the user would lose two digits while editing. Only ten
// digits are here, so they all stay.
test('a phone number whose first digit is being corrected keeps the others', () =>
  expect(phoneDigits('86 1234 5678')).toBe('8612345678'));

const cn = { sms_enabled: true, region: 'cn' };
// Columns: name, current mode, config, whether the user chose the mode, expected mode. Rows two
// and three differ only in the choice, which keeps the password mode.
test.each<[string, Mode, object, boolean, Mode]>([
  ['no text messages', 'sms', { sms_enabled: false }, true, 'password'],
  ['a Chinese service', 'password', cn, false, 'sms'],
  ['a password chosen by hand', 'password', cn, true, 'password'],
  ['phone numbers only', 'register', { ...cn, require_phone_on_register: true }, true, 'sms'],
  ['a forgotten password', 'reset', cn, false, 'reset'],
])('the service leads the sign-in: %s', (_, mode, config, chosen, adopted) => {
  expect(adoptMode(mode, config, chosen)).toBe(adopted);
});

test('each edition begins in its own way where the service knows both', async () => {
  const { api } = await serviceForTest();
  await setServerUrl(api);
  const config = await authConfig();
  for (const mode of ['sms', 'password'] as const) {
    expect(adoptMode(mode, config, false)).toBe(mode);
  }
});
