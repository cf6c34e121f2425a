/*
 * Checks whether an inbox stays open on its page after the user has followed an entry.
 */
import {
  expectInboxCover,
  inboxOpenOn,
  noteInboxHostStack,
  openInboxOn,
  resetInboxHosts,
} from './hosts';

jest.useFakeTimers();
// The host state lives in the module, so it is reset before each test.
beforeEach(() => {
  resetInboxHosts();
  openInboxOn('a');
});

test.each([
  ['a page covers it', () => noteInboxHostStack(new Set(['a', 'b']), 'b'), true],
  ['its page leaves', () => noteInboxHostStack(new Set(['b']), 'b'), false],
  ['an entry leads to the same page', () => noteInboxHostStack(new Set(['a']), 'a'), false],
  ['an entry leads nowhere', () => jest.advanceTimersByTime(800), false],
])('an inbox that was left: %s', (_, happens, stays) => {
  expectInboxCover('a');
  happens();
  // Long past the 800 ms limit, so an inbox that stays open isn't just still waiting.
  jest.advanceTimersByTime(5000);
  expect(inboxOpenOn('a')).toBe(stays);
});

test('a change of the stack leaves an inbox alone that nobody has left', () => {
  // The same stack closes the inbox above, but here no `expectInboxCover` came first.
  noteInboxHostStack(new Set(['a']), 'a');
  expect(inboxOpenOn('a')).toBe(true);
});
