/*
 * Pins that digits of five scripts read alike and that a sent code is found in a message.
 */
import { digitsIn, sentCodeIn } from './digits';

test.each(['0123456789', '٠١٢٣٤٥٦٧٨٩', '۰۱۲۳۴۵۶۷۸۹', '०१२३४५६७८९', '０１２３４５６７８９'])(
  '%s are digits',
  (digits) => expect(digitsIn(digits)).toBe('0123456789'),
);

// “0429175” holds no run of exactly six digits, so the first six of all are taken.
test.each([
  ['the whole message', '[Wrenfold] 042917 is your code. It holds for 10 minutes.', '042917'],
  ['a later number of a message', '10 分钟内有效的验证码：042917，请勿告诉他人', '042917'],
  ['in halves', ' 042-917', '042917'],
  ['by a Chinese keyboard', '０４２９１７', '042917'],
  ['half of it', '042', '042'],
  ['one digit too many', '0429175', '042917'],
])('a code comes as %s', (_, text, code) => expect(sentCodeIn(text)).toBe(code));
