/*
 * Checks what happens to a cover choice when something intervenes while the service is still
 * removing the set's own photo. The test holds back the answer to the cover request, lets the page
 * unmount or the scope move on, then releases the answer and reads the stored row. The first case
 * must still store the chosen book, the second must not.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';

import { moveScopeEpoch } from '@/lib/scope';
import { resetLocalData } from '@/store/db';
import { strings } from '@/strings';
import { waitForSyncIdle } from '@/sync';
import { type OptionSheetSpec } from '@/ui/option-sheet';

import { OnPhone } from '../../tests/support/on-phone';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';
import { answerOf, serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { loadFamilySet, type SetFacts } from './load-set';
import { useSetCover } from './use-set-cover';

// Covers don't matter here, and one whose picture never loads would keep pulsing.
jest.mock('@/ui/cover-thumb', () => ({ CoverThumb: () => null }));

const t = strings('zh');
let service: TestService;
/**
 * Receives the spec that the hook passes to ask, so the test can press an option without drawing
 * the option sheet.
 */
let asked: OptionSheetSpec;

function Cover({ facts }: { facts: SetFacts }) {
  const reload = () => undefined;
  const cover = useSetCover({ facts, title: 'Owls', reload, ask: (spec) => void (asked = spec) });
  return (
    <>
      <Text onPress={cover.choose}>cover</Text>
      {cover.element}
    </>
  );
}

// Both preconditions matter: the own photo makes the hook call the service first, and two books
// are needed because the option to use a book's cover is missing for a set of one.
beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await waitForSyncIdle();
  await insert('family_sets', { id: 'owls', title: 'Owls', cover_url: '/box.webp' });
  for (const id of ['barn', 'snowy']) {
    await insertBooks({ id });
    await insert('family_books', { id: `shelf-${id}`, book_id: id, set_id: 'owls' });
  }
});
// The hook into the service goes first, so that the remaining sync traffic is answered normally.
afterEach(async () => {
  service.between = null;
  await waitForSyncIdle();
  await service.close();
  await resetLocalData();
});

// Each row gives the end of the test's name, the event in between and the cover_book_id expected
// afterwards.
test.each<[string, () => void, string | null]>([
  ['is kept also when the page has been left', () => screen.unmount(), 'snowy'],
  ['is not written into the next family', moveScopeEpoch, null],
])('the cover that takes the place of the own photo %s', async (_, meanwhile, chosen) => {
  // A promise runs its executor at once, so letGo is assigned before anyone calls it; the
  // exclamation mark tells the compiler so.
  let letGo!: () => void;
  const held = new Promise<void>((resolve) => (letGo = resolve));
  service.between = async ({ path }, answer) => {
    if (!path.endsWith('/cover')) return answer();
    await held;
    return answerOf(200);
  };
  const { facts } = await loadFamilySet('owls');
  render(<Cover facts={facts!} />, { wrapper: OnPhone });
  fireEvent.press(screen.getByText('cover'));
  act(() => asked.options!.find(({ label }) => label === t.familySet.coverFromBook)!.onPress!());
  fireEvent.press(await screen.findByLabelText(/snowy/));
  fireEvent.press(screen.getByLabelText(t.familySet.coverPickOk));
  // The event must fall between request and answer. Without this wait it could come before the
  // request and test something else.
  await waitFor(() => expect(service.heard.join()).toContain('/cover'));
  act(meanwhile);
  letGo();
  await service.idle();
  // A write that must not happen can't be awaited, so the test gives a late one 50 ms to show up.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(await rowsOf('family_sets')).toMatchObject([{ cover_book_id: chosen }]);
});
