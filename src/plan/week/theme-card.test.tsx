/*
 * Renders the theme card from a plan with a single day and checks which of two texts appear: the
 * week label and the line saying that the plan has ended. The day is moved back from today and its
 * one book is marked read or unread, so the cases stand on both sides of the limit between seven
 * and eight days.
 */
import { render, screen } from '@testing-library/react-native';

import { type AccessRecord } from '@/api/access';
import { setUiLang } from '@/api/languages';
import { addDays, localDate } from '@/lib/day';
import { DEFAULT_GOALS } from '@/store/goals';

import { type PlanData } from '../facts/load-plan';
import { planFacts } from '../facts/plan-facts';
import { ThemeCard } from './theme-card';

const THIS_WEEK = 'THIS WEEK';
const ENDED = 'This plan has ended';

test.each([
  ['goes on', 0, false, [THIS_WEEK]],
  ['ended a week ago', 7, false, [THIS_WEEK, ENDED]],
  ['ended a week ago, all read', 7, true, [THIS_WEEK]],
  ['ended longer ago', 8, false, [ENDED]],
  ['ended longer ago, all read', 8, true, [ENDED]],
])('a plan that %s', async (_, daysAgo, isRead, texts) => {
  await setUiLang('en');
  const day = {
    date: addDays(localDate(), -daysAgo),
    isPast: daysAgo > 0,
    books: [{ book_id: 'moon' }],
    readBookIds: new Set(isRead ? ['moon'] : []),
    offShelfIds: new Set(),
  };
  const data = {
    children: [{}],
    goals: DEFAULT_GOALS,
    plan: null,
    days: [day],
  } as never as PlanData;
  const access = { isChild: false, perms: {} } as AccessRecord;
  render(<ThemeCard plan={null} facts={planFacts(data, access, 9)} />);
  // The filter keeps the order of this fixed list, so the expected arrays must name the label
  // before the ended line.
  const shown = [THIS_WEEK, ENDED].filter((text) => screen.queryByText(text));
  expect(shown).toEqual(texts);
});
