/*
 * Checks the texts, links and order of the entries that `reportEntries` builds, using the English
 * strings. Two helpers supply complete items, and each case overrides only the fields that matter
 * to it.
 */
import { type ComplaintItem, type FeedbackItem } from '@/api/wire/contributions';
import { en } from '@/strings/en';

import { reportEntries } from './entries';

const at = '2025-03-05 10:00:00';
const feedback = (more: Partial<FeedbackItem>): FeedbackItem => ({
  id: 'f',
  created_at: at,
  status: 'open',
  body: 'Hello',
  ...more,
});
const complaint = (more: Partial<ComplaintItem>): ComplaintItem => ({
  id: 'c',
  created_at: at,
  kind: 'book',
  reason: 'ads',
  status: 'closed',
  book_id: 'moon',
  book_title: 'Moon',
  ...more,
});

// The third column lists the ids with an unseen reply; `f` is the helper's default id. The first
// two cases differ in nothing else.
test.each([
  ['answered, and seen now', { reply: 'Hi' }, ['f'], 'New reply'],
  ['answered, and seen before', { reply: 'Hi' }, [], 'Replied'],
  ['read by somebody', { status: 'closed' }, [], 'Closed'],
  ['on its way', {}, [], 'In review'],
])('feedback that is %s', (_, more, fresh, label) =>
  expect(reportEntries(en, [feedback(more)], [], new Set(fresh))[0].chip.label).toBe(label),
);

// Only the restricted book loses its link. The complaint about users keeps `moon`, since the link
// depends on the action and not on the kind.
test.each([
  [
    'a book that was taken down',
    { action: 'book_restricted', outcome: 'violation' },
    'This book has been taken down',
    null,
  ],
  [
    'users',
    { kind: 'user', action: 'hidden' },
    'The users on that page have been dealt with',
    'moon',
  ],
  ['nothing', { outcome: 'ok' }, 'Reviewed — no issue found', 'moon'],
])('a complaint about %s', (_, more, result, bookId) => {
  const [entry] = reportEntries(en, [], [complaint(more)], new Set());
  expect(entry).toMatchObject({ meta: `2025-03-05 · ${result}`, bookId });
});

// `2025-03-06` has no time of day, yet it sorts as newer because the times are compared as text.
test('the newest comes first, and feedback before a complaint of the same moment', () => {
  const newer = complaint({ id: 'new', created_at: '2025-03-06' });
  const all = reportEntries(en, [feedback({})], [complaint({}), newer], new Set());
  expect(all.map(({ id }) => id)).toEqual(['new', 'f', 'c']);
});
