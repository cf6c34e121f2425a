import { render, screen } from '@testing-library/react-native';

import { type PlanDay } from '@/store/plan-days';
import { strings } from '@/strings';

import { DayCard } from './day-card';

test.each([
  ['not read yet', [], 2, 'Check in'],
  ['read', ['new', 'old'], 0, 'Undo check-in'],
])('whether books that are %s are called so', (_, read: string[], times, button) => {
  const books = [
    { book_id: 'new', why: { code: 'new_arrival' } },
    { book_id: 'old', why: { code: 'unread' } },
  ];
  const date = '2026-03-02';
  const day = {
    date,
    books,
    readBookIds: new Set(read),
    offShelfIds: new Set(),
  } as never as PlanDay;
  const card = { day, width: 300, picks: [], pickIds: new Set<string>(), listTitles: new Map() };
  render(<DayCard {...card} t={strings('en')} onOpenBook={() => {}} onCheck={() => {}} />);
  expect(screen.queryAllByText(/not logged yet/i)).toHaveLength(times);
  expect(screen.getAllByText(button)).toHaveLength(2);
});
