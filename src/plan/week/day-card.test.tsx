/*
 * Renders one card whose five books each have another reason to be in the plan, and checks which
 * reason lines and which button it shows before and after the books are read.
 */
import { render, screen } from '@testing-library/react-native';

import { type PlanDay } from '@/store/plan-days';
import { strings } from '@/strings';

import { DayCard } from './day-card';

test.each([
  [
    'not read yet',
    false,
    [/New on the shelf/, /Not logged yet/, /another read/, /Not finished yet/, /focus: Nature/],
    'Check in',
  ],
  ['read', true, [/focus: Nature/], 'Undo check-in'],
])('why a book is in the plan, once it is %s', (_, isRead, reasons, button) => {
  // Each code also serves as the book's id below, so that the set of read books can be filled from
  // the same list.
  const whys = [
    { code: 'new_arrival' },
    { code: 'unread' },
    { code: 'reread', days: 12 },
    { code: 'unfinished' },
    { code: 'goal', goal: 'Nature' },
  ];
  const books = whys.map((why) => ({ book_id: why.code, why }));
  const date = '2026-03-02';
  const day = {
    date,
    books,
    readBookIds: new Set(isRead ? whys.map(({ code }) => code) : []),
    offShelfIds: new Set(),
  } as never as PlanDay;
  const card = { day, width: 300, picks: [], pickIds: new Set<string>(), listTitles: new Map() };
  render(<DayCard {...card} t={strings('en')} onOpenBook={() => {}} onCheck={() => {}} />);
  // This finds reason lines of every kind, so one that shouldn't be there fails the test as a
  // missing one does.
  const said = /shelf|logged|another read|finished|focus/;
  expect(screen.getAllByText(said).map(({ props }) => props.children)).toEqual(
    reasons.map((reason) => expect.stringMatching(reason)),
  );
  expect(screen.getAllByText(button)).toHaveLength(books.length);
});
