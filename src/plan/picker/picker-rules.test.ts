/*
 * Checks the picker's rules with four small lists: which tab, sections and groups come out, what
 * the summary line counts, and what a card's text says. Most cases start from the same view and
 * change a field or two.
 */
import { type ListSummary } from '@/store/book-lists';
import { strings } from '@/strings';

import { arrangePicker, listCardMeta, pickerLine, type PickerView } from './picker-rules';

const EN = strings('en');
/**
 * Holds just the fields that these tests need, hence the cast through `unknown`.
 */
const list = (id: string, change: Partial<ListSummary> = {}) =>
  ({
    id,
    kind: 'official',
    origin: null,
    age_min_months: 30,
    age_max_months: 80,
    starred: false,
    followers: [],
    item_count: 4,
    on_shelf_count: 0,
    ...change,
  }) as unknown as ListSummary;

const own = list('own', { kind: 'family', age_min_months: null });
/**
 * At 48 months, 'editor' and 'saved' (30 to 80) fit, while 'old' (90 to 120) doesn't.
 */
const lists = [
  own,
  list('editor'),
  list('saved', { starred: true }),
  list('old', { origin: 'award', age_min_months: 90, age_max_months: 120 }),
];
const view = (change: Partial<PickerView> = {}): PickerView => ({
  lists,
  months: 48,
  fits: true,
  tab: 'all',
  isSaved: ({ starred }) => starred,
  ...change,
});

test('a saved list stands once, and an origin without a fitting list has no tab', () => {
  // The filter removes the only award list, so the chosen 'award' tab falls back to 'all'.
  const all = arrangePicker(view({ tab: 'award' }));
  expect(all).toMatchObject({
    tab: 'all',
    origins: ['editor'],
    sections: { created: [{ id: 'own' }], saved: [{ id: 'saved' }] },
    groups: [{ origin: 'editor', lists: [{ id: 'editor' }] }],
  });
  // An origin's tab has no saved section, so 'saved' moves into the group.
  const { sections, groups } = arrangePicker(view({ tab: 'editor' }));
  expect([sections, groups[0]!.lists.map(({ id }) => id)]).toEqual([null, ['editor', 'saved']]);
});

test('the line counts what the tab shows, and the whole draft on the first one', () => {
  const line = (change: Partial<PickerView>) => {
    const shown = view(change);
    return pickerLine(shown, shown.tab, ['own', 'saved'], 'Mia', EN.lanes);
  };
  // Two of three official lists fit. The 2 followed include 'own', which isn't among those three,
  // because this tab counts the whole draft.
  expect(line({})).toBe('2 lists for Mia · 2 followed · clear the filter to see all 3');
  expect(line({ fits: false })).toBe('All 3 · 2 followed');
  expect(line({ tab: 'family' })).toBe('All 2 · 2 followed');
  // Both editor lists fit, so there is no filter to mention, and 'own' isn't counted here.
  expect(line({ tab: 'editor' })).toBe('All 2 · 1 followed');
  expect(line({ lists: [own] })).toBe('All 1 · 1 followed');
});

test('a card tells the ages in whole years, unless all are for the child', () => {
  const followers = [
    { child_id: 'mia', name: 'Mia', avatar_url: null },
    { child_id: 'leo', name: 'Leo', avatar_url: null },
  ];
  const meta = (hidesAge: boolean) =>
    listCardMeta(list('a', { followers }), { childId: 'mia', hidesAge }, EN);
  // Mia is the child in question, so only Leo is named.
  expect(meta(false)).toBe('4 books · Ages 2–7 · None at home · Leo following');
  expect(meta(true)).toBe('4 books · None at home · Leo following');
});
