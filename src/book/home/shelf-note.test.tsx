/*
 * Covers two rules about wishes: when a child may remind a grown-up again, and that a wish note
 * disappears once the book is on the shelf.
 */
import { render, screen } from '@testing-library/react-native';

import { localDateTime } from '@/lib/day';
import { strings } from '@/strings';

import { setClock } from '../../../tests/support/clock';
import { type BookPage } from '../page/book-page';
import { shelfNote } from './shelf-note';
import { wishNote } from './wish-note';

// The hours are added to the set time. Minus 24 lies right on the one-day limit and must already
// allow a new reminder; plus 720 puts the last one 30 days into the future, which must not block
// the button.
test.each([
  ['an hour ago', -1, false],
  ['yesterday', -24, true],
  ['before the clock was set back', 24 * 30, true],
])('a child that reminded a grown-up %s can do so again: %s', (_, hours, again) => {
  setClock('2026-03-02T19:00:00');
  const page = {
    access: { isChild: true, childId: 'mia', perms: {} },
    wishRow: {
      child_id: 'mia',
      review_status: 'approved',
      nudged_at: localDateTime(new Date(Date.now() + hours * 3_600_000)),
    },
    t: strings('en'),
  };
  render(shelfNote(page as unknown as BookPage)!);
  expect(!!screen.queryByText('Remind a grown-up')).toBe(again);
});

test.each(['pending', 'declined'])('a %s wish no longer matters once the book is at home', (to) => {
  const page = {
    access: { isManager: true },
    members: [],
    wishRow: { review_status: to },
    kids: [],
    t: strings('en'),
  };
  const note = (onShelf: boolean) => wishNote({ ...page, onShelf } as unknown as BookPage);
  // Off the shelf there must be a note, on the shelf none, for both statuses.
  expect([note(false) === null, note(true) === null]).toEqual([false, true]);
});
