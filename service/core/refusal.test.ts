/*
 * Checks a code that TEXTS lacks: `textIn` falls back to the app's strings in both languages.
 */
import { Refusal } from './refusal';

test('an app that is too old to know why it is refused gets a text in the user’s language', () => {
  const refusal = new Refusal(400, 'password_too_short', { min: 8 });
  expect(refusal.textIn('en')).toBe('Passwords need at least 8 characters');
  expect(refusal.textIn('zh')).toBe('密码至少 8 位');
});
