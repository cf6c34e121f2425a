/*
 * Renders the card for a badge dated 2022-03-05 and a child born on 2019-03-05: three years are
 * expected whenever the test runs, because the age is taken at the badge's date.
 */
import { render, screen } from '@testing-library/react-native';

import { type Child } from '@/store/children';

import { type EarnedBadge } from '../badge';
import { BadgeShareCard } from './badge-share-card';

test('a badge that is shared years later tells how old the child was', () => {
  const log = { title: 'Bear' };
  const badge = { key: 'count', tier: 10, date: '2022-03-05', log } as EarnedBadge;
  const child = { name: 'Mia', birthday: '2019-03-05' } as Child;
  const prefs = { name: true, age: true, covers: true };
  render(<BadgeShareCard badges={[badge]} child={child} prefs={prefs} width={300} uiLang="en" />);
  expect(screen.getByText('Mia · 3 yr')).toBeTruthy();
});
