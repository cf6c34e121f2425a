/*
 * Checks how refusal messages round waiting times, list items and cope with missing or garbled
 * details.
 */
import { serverErrorsEn as en, serverErrorsZh as zh } from './server-errors';

// 3540 s is exactly 59 minutes; one second more rounds up to 60, which reads as 1 hour. The string
// '60' isn't a number, so the usual hour applies.
test.each([
  [{ seconds: 0 }, 'Back in about 1 min'],
  [{ seconds: 3540 }, 'Back in about 59 min'],
  [{ seconds: 3541 }, 'Back in about 1 hour.'],
  [{ seconds: 3601 }, 'Back in about 2 hours.'],
  [{ seconds: '60' }, 'Back in about 1 hour.'],
  [{ lane: 'typed', action: 'analyze' }, 'book analyses'],
  [{ lane: 'toString' }, 'new-book lookups'],
])('quota used up: %j', (params, part) => {
  expect(en.quota_exceeded(params)).toContain(part);
});

test('what a password lacks is listed as one would say it', () => {
  const lacks = (missing: unknown) => en.password_weak({ missing });
  expect(lacks(['upper', 'lower', 'digit'])).toMatch(
    / an uppercase letter, a lowercase letter and a number$/,
  );
  expect(lacks(['digit'])).toMatch(/ needs a number$/);
  // A bare string is not a list, so nothing is named.
  expect(lacks('digit')).toMatch(/ needs $/);
});

test('details that the service leaves out or garbles fall back to the usual ones', () => {
  expect(zh.families_max({})).toContain('最多加入 3 个');
  expect(zh.code_resend_wait({ seconds: Infinity })).toContain('请等 60 秒');
  expect(en.plan_no_lang_books({ langs: ['en', 'tlh', 7] })).toMatch(/^No English or tlh books/);
});
