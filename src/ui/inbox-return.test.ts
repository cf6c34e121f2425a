/*
 * Plays through stacks of pages to check when `noteStack` reports a return from a notification.
 * Times are passed in as plain milliseconds, so no test waits or depends on the clock.
 */
import { armFrom, noteStack, resetInboxReturn } from './inbox-return';
import { type Stack } from './stack';

const stack = (...keys: string[]): Stack => {
  const routes = keys.map((key) => ({ key, name: 'book/[id]' }));
  return { routes, focused: routes.at(-1)! };
};

// The arms live in the module and would otherwise pass from one test to the next.
beforeEach(resetInboxReturn);

test('the user is back once the page that the notification opened has gone', () => {
  armFrom(stack('a'), 0);
  expect(noteStack(stack('a', 'b'), 100)).toBeNull();
  expect(noteStack(stack('a', 'b', 'c'), 9000)).toBeNull();
  expect(noteStack(stack('a', 'b'), 9000)).toBeNull();
  expect(noteStack(stack('a'), 9000)).toBe('a');
  expect(noteStack(stack('a'), 9000)).toBeNull();
});

// Either the 2000 ms run out before a page opens, or `new` becomes the target and is gone by the
// next stack, whose front page `b` is not in the origin. Both use up the arm.
test.each([
  ['a page that never opened', () => noteStack(stack('a'), 3000)],
  ['another first page', () => noteStack(stack('new'), 100)],
])('no return: %s', (_, meanwhile) => {
  armFrom(stack('a'), 0);
  meanwhile();
  expect(noteStack(stack('a', 'b'), 3100)).toBeNull();
  expect(noteStack(stack('x'), 3200)).toBeNull();
});

// The second arm drops the first, which has no target yet. Its origin is `a` and `b`, so a return
// straight to `a` counts.
test('a newer notification takes the place of one whose page was not seen', () => {
  armFrom(stack('a'), 0);
  armFrom(stack('a', 'b'), 10);
  noteStack(stack('a', 'b', 'c'), 20);
  expect(noteStack(stack('a'), 30)).toBe('a');
});
