/*
 * Runs the whole question against the phone's local data, from the first sheet to the reported
 * outcome. The router is replaced by a mock that records opened pages and keeps the focus
 * callback, so a test decides when the user comes back. `ask` renders the flow, `tap` answers it
 * and `ended` waits for its outcome.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { resetCapsule } from '@/capsule';
import { resetLocalData } from '@/store/db';
import { ensureOnShelf, listShelfBookIds } from '@/store/shelf';
import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { insertBooks } from '../../../tests/support/rows';
import { shelfDeclined } from './leave-ask';
import { type SetAsk } from './set-ask';
import { ShelfAskFlow, type ShelfAskOutcome } from './shelf-ask-flow';

// Covers pulse while they load, which would go on after the test.
jest.mock('@/ui/cover-thumb', () => ({ CoverThumb: () => null }));

/**
 * Jest lifts `jest.mock` above the other code and lets its factory use outer variables only if
 * their names begin with `mock`.
 */
let mockFocus: (() => void)[] = [];
const mockOpened: object[] = [];
jest.mock('expo-router', () => ({
  router: { push: (to: object) => mockOpened.push(to) },
  usePathname: () => '/',
  // Keeps the newest callback without running it.
  useFocusEffect: (look: () => void) => {
    mockFocus = [look];
  },
}));

const { shelfAsk: t, setShelf, common } = strings('zh');
const set: SetAsk = {
  setId: 'box',
  title: 'Box',
  volumeId: 'one',
  volumeTitle: 'One',
  total: 3,
  heldN: 0,
  restN: 3,
  cover_url: null,
  home: true,
};

const outcomes: ShelfAskOutcome[] = [];
/**
 * The list is emptied in place, since `ended` expects exactly one outcome per question.
 */
function ask(bookId: string, withSet: boolean) {
  outcomes.length = 0;
  const request = { n: 1, bookId, target: withSet ? 'box' : bookId, set: withSet ? set : null };
  render(<ShelfAskFlow request={request} onDone={(outcome) => outcomes.push(outcome)} />, {
    wrapper: OnPhone,
  });
}
/**
 * If several elements share the label, the last one rendered is pressed.
 */
const tap = (label: string | RegExp) => fireEvent.press(screen.getAllByLabelText(label).at(-1)!);
const ended = async () => {
  await waitFor(() => expect(outcomes).toHaveLength(1));
  return outcomes[0];
};

beforeEach(async () => {
  await resetLocalData();
  await insertBooks(
    { id: 'box', kind: 'set' },
    ...['one', 'two', 'three'].map((id) => ({ id, kind: 'volume', parent_id: 'box' })),
    { id: 'loose' },
  );
});

afterAll(resetCapsule);

test('a book goes onto the shelf before the question ends', async () => {
  ask('loose', false);
  tap(t.add);
  expect(await ended()).toBe('shelved');
  expect(await listShelfBookIds()).toEqual(['loose']);
});

test('the volumes are chosen once the question has closed, and leaving them is a no', async () => {
  ask('one', true);
  tap(new RegExp(`^${t.wholeSet}`));
  // Checked right after the tap: the second sheet must wait until the first has closed.
  expect(screen.queryByText(setShelf.title)).toBeNull();
  await screen.findByText(setShelf.title);
  tap(common.cancel);
  expect(await ended()).toBe('declined');
  // Both the book and its set count as declined, because the request's `target` is the set.
  expect([shelfDeclined('one'), shelfDeclined('box'), await listShelfBookIds()]).toEqual([
    true,
    true,
    [],
  ]);
});

test.each<[string, boolean]>([
  ['asks again when nothing has changed', false],
  ['ends when the set was shelved on its page', true],
])('coming back from a look at the set %s', async (_, shelved) => {
  ask('one', true);
  fireEvent.press(screen.getByText('Box'));
  // `splice(0)` also empties the list, so the next case starts without opened pages.
  await waitFor(() => expect(mockOpened.splice(0)).toHaveLength(1));
  expect(screen.queryByText(t.setAskTitle)).toBeNull();
  if (shelved) await ensureOnShelf('box');
  // Plays the return to the page, which makes the flow look at the shelf again.
  await act(async () => mockFocus[0]!());
  if (shelved) expect(await ended()).toBe('shelved');
  else expect(await screen.findByText(t.setAskTitle)).toBeTruthy();
});
