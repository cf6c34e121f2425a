/*
 * Runs real shelf actions through `useRunner` against a test service, to see what becomes of them
 * when the page, the family or the open sheet changes while they wait. `openPage` builds a page
 * and hands out its runner, and `holdBack` stalls the service's answers about sets so that a test
 * can act in between. The tests share one service, made anew for each, and local data is wiped
 * afterwards.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { moveScopeEpoch, tellLocalScopeWiped } from '@/lib/scope';
import { setBody } from '@/shelf/asks/set-ask';
import { getBook } from '@/store/books';
import { resetLocalData } from '@/store/db';
import { listShelfBookIds } from '@/store/shelf';
import { strings } from '@/strings';
import { waitForSyncIdle } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { type LivePage } from '../page/book-page';
import { createSheets } from '../page/sheets';
import { addToShelf, askForSet, shelveVolume } from '../shelve/shelve-actions';
import { useRunner } from './use-runner';

/**
 * The screen counts as focused throughout, so the runner's `isOpen` turns false only when the hook
 * is unmounted.
 */
const mockNavigation = { isFocused: () => true };
jest.mock('expo-router', () => ({ useNavigation: () => mockNavigation }));

const [set, spring, summer, loose] = [
  idOf('garden'),
  idOf('garden-spring'),
  idOf('garden-summer'),
  idOf('baleine'),
];

let service: TestService;
beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await waitForSyncIdle();
  for (const id of [set, spring, summer, loose]) await setBody(id);
});
afterEach(async () => {
  // Removes a test's hold on the answers before the last sync and the closing, which wait for the
  // service.
  service.between = null;
  await waitForSyncIdle();
  await service.close();
  await resetLocalData();
  tellLocalScopeWiped();
});

/** The page of a book that isn't on the shelf. */
async function openPage(id: string) {
  const page = {
    id,
    book: await getBook(id),
    away: null,
    allVolumes: [],
    shelfSetId: null,
    access: { isChild: false, perms: {} },
    sheets: createSheets(),
    t: strings('en'),
    scrollTo: () => undefined,
  } as unknown as LivePage;
  const { result, unmount } = renderHook(() => useRunner({ current: page }));
  return { run: result.current, sheets: page.sheets, leave: unmount };
}

/** Holds back the service's answers about sets until the returned function is called. */
function holdBack(): () => void {
  // A promise runs its executor at once, so `letGo` is set before it is returned.
  let letGo!: () => void;
  const held = new Promise<void>((resolve) => (letGo = resolve));
  service.between = async ({ path }, answer) => {
    if (/^\/books\/.*\/(sets|volumes)/.test(path)) await held;
    return answer();
  };
  return letGo;
}

// Each row gives the name, the book, what happens while the answers are held back, and the ids
// expected on the shelf.
test.each<[string, string, (page: { leave: () => void }) => void, string[]]>([
  ['is shelved also when the page has been left', spring, ({ leave }) => leave(), [spring]],
  ['never reaches the next family', loose, moveScopeEpoch, []],
])('a book whose sets are looked up slowly %s', async (_, id, meanwhile, shelved) => {
  const page = await openPage(id);
  const letGo = holdBack();
  page.run(addToShelf);
  act(() => meanwhile(page));
  letGo();
  await service.idle();
  // One row expects an empty shelf, for which there is no change to wait for, so a fixed pause
  // gives a late write time to show.
  await act(() => new Promise((resolve) => setTimeout(resolve, 100)));
  expect(await listShelfBookIds()).toEqual(shelved);
});

test('a sheet that comes late waits for what is being typed, and a late end closes no other sheet', async () => {
  const { run, sheets } = await openPage(spring);
  const letGo = holdBack();
  run(askForSet);
  // Keeps what identifies this first opening, to close it again below after a second note has
  // taken its place.
  const first = sheets.open('note', null);
  sheets.close();
  sheets.open('note', null);
  letGo();
  await service.idle();
  // This late close names the first note, so the second one has to stay open.
  sheets.close(undefined, first);
  // The runner looks for a free screen every 150 ms, so 300 ms leave time for about two looks
  // while the note is still open.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(sheets.opened.get()?.name).toBe('note');
  sheets.close();
  await waitFor(() => expect(sheets.opened.get()?.name).toBe('shelfAsk'));
});

test('quick taps on several volumes shelve them all', async () => {
  const { run } = await openPage(set);
  // The runner tells these runs apart by the volume's id. If it went by the action alone, the
  // second tap would be dropped while the first was still running.
  for (const id of [spring, summer]) run(shelveVolume, (await getBook(id))!);
  await waitFor(async () =>
    expect((await listShelfBookIds()).sort()).toEqual([spring, summer].sort()),
  );
});
