/*
 * Checks that the code comes out the same from whole invitations, spaced, wide or foreign signs,
 * and one sign too many.
 */
import { familyPageEn, familyPageZh } from '@/strings/family-page';

import { plainInvite, typedInvite } from './invite-code';

test.each([
  ['in Chinese', familyPageZh.shareText('豆包家', 'K7WXM2PQ')],
  ['in English', familyPageEn.shareText('The Lis', 'K7WXM2PQ')],
  ['without its link', 'Sign up with invite code K7WXM2PQ to join "Wrenfold"'],
  ['as the code with blanks', ' K7WX M2PQ '],
  ['as the code in wide signs', 'Ｋ７ＷＸ－Ｍ２ＰＱ'],
  ['with Arabic digits', 'K٧WXM٢PQ'],
  ['with a sign too many', 'K7WXM2PQ7'],
])('an invitation is pasted %s', (_, text) => {
  expect(plainInvite(typedInvite(text))).toBe('K7WXM2PQ');
});

test('letters that a keyboard still composes stay as they are, and are sent without its marks', () => {
  // Eight letters and seven marks: without the marks the text is just within the limit, so
  // typedInvite returns it untouched.
  const composed = "k'x'p'q'w'm'b'd";
  expect(typedInvite(composed)).toBe(composed);
  expect(plainInvite(composed)).toBe('kxpqwmbd');
});
