/*
 * Pins what share cards and posters tell about a child and its readings. The text functions are
 * called directly with fixed data and a set clock, because the week's dates and the theme depend
 * on today. The switches are rendered instead, so that a touch goes through the hook to the
 * key-value store and back.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { kvGet, kvSet } from '@/store/kv';
import { useSharePrefs } from '@/ui/share/share-prefs';
import { ShareToggles } from '@/ui/share/share-toggles';
import { shownWho } from '@/ui/share/share-who';

import { setClock } from '../../../tests/support/clock';
import { type Celebration } from '../celebration';
import { posterBooks, statsLine, themeLine } from './share-poster';

const LIN = { name: 'lin', avatar: '/avatars/lin', age: '4 years old' };

test.each([
  ['name and age', { name: true, age: true }, 'lin · 4 years old', 'L'],
  ['name alone', { name: true, age: false }, 'lin', 'L'],
  [
    'age alone: nobody is named',
    { name: false, age: true },
    'Our little reader (4 years old)',
    null,
  ],
  ['neither', { name: false, age: false }, '', null],
])('a card tells %s', (_, prefs, text, initial) => {
  // The photo goes with the initial: without a name the initial is null, and so is the expected
  // photo.
  const photo = initial && LIN.avatar;
  expect(shownWho('en', LIN, prefs)).toEqual({ text, initial, photo });
});

/**
 * The plan's total of 7 differs from the one book in `days`, so a count taken from the wrong field
 * shows up in the line.
 */
const REACHED = {
  days: [
    { date: '2026-04-18', books: [{ book_id: 'bear' }], offShelfIds: new Set() },
    { date: '2026-04-24', books: [], offShelfIds: new Set() },
  ] as object[],
  themeText: 'Calm bedtime',
  planTotal: 7,
  weekBookIds: ['moon', 'owl'],
  weekDone: 6,
  weekUnit: 'times',
  weekMinutes: 80,
} as Celebration;

test.each([
  ['plan', '4.18 – 4.24 · 7 books'],
  ['week', '6.1 – 6.7 · 2 books · 6 reads · 80 min'],
  ['both', '6.1 – 6.7 · 2 books · 6 reads · 80 min'],
] as const)('a poster for a “%s” speaks of its own days', (kind, line) => {
  // A Sunday, so the week still begins on Monday, 6.1. The plan ended in April, and only the kind
  // `plan` keeps its theme.
  setClock('2026-06-07T20:00:00');
  const payload = { ...REACHED, kind };
  expect(statsLine(payload, 'en')).toBe(line);
  expect(posterBooks(payload)).toEqual(kind === 'plan' ? ['bear'] : REACHED.weekBookIds);
  expect(themeLine(payload, 'en')).toBe(kind === 'plan' ? 'THIS WEEK · Calm bedtime' : null);
  // Now the plan's last day falls in the current week, which brings the theme back for the other
  // kinds too.
  setClock('2026-04-24T20:00:00');
  expect(themeLine(payload, 'en')).toBe('THIS WEEK · Calm bedtime');
  jest.useRealTimers();
});

function Card({ hasChild }: { hasChild: boolean }) {
  const { prefs, toggle } = useSharePrefs(true);
  return <ShareToggles prefs={prefs} toggle={toggle} hasChild={hasChild} hasBirthday uiLang="en" />;
}

const switches = () =>
  screen.getAllByRole('switch').map(({ props }) => [props.accessibilityLabel, props.value]);

test('a switch that was touched on one card holds on the next, and a name needs a child', async () => {
  await kvSet('share_card_prefs', '{"covers":false}');
  const first = render(<Card hasChild />);
  await screen.findByRole('switch', { name: 'Show covers', checked: false });
  fireEvent(screen.getByRole('switch', { name: 'Show age' }), 'valueChange', true);
  first.unmount();
  render(<Card hasChild={false} />);
  // The name stays true in the store, although its switch shows false for a card without a child.
  expect(await kvGet('share_card_prefs')).toBe('{"name":true,"covers":false,"age":true}');
  expect(switches()).toEqual([
    ["Show child's name", false],
    ['Show covers', false],
    ['Show age', true],
  ]);
});
