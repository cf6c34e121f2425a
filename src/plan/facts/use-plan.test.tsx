/*
 * Runs the plan's hooks against a test service filled with sample data. Before each test the phone
 * signs in, syncs and makes guoguo the current child; `shownPlan` then renders `usePlan`, whose
 * state is handed to the hooks that generate, swap and change settings. Tests set
 * `service.between` to step in between a request and its answer, which lets them lose answers,
 * switch the child or bring in the other parent's change at a chosen moment. Outcomes are read
 * from the local store as well as from the hooks.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { setCurrentChildId } from '@/api/current-child';
import { generatePlan, swapPlanBook } from '@/api/plans';
import { addDays, localDate } from '@/lib/day';
import { failureSlot } from '@/lib/failure';
import { changeGoals, DEFAULT_GOALS, getGoalsForChild, saveGoalsForChild } from '@/store/goals';
import { unfollowList } from '@/store/list-follows';
import { getLatestPlan } from '@/store/plans';
import { sync, waitForSyncIdle } from '@/sync';

import { childId } from '../../../service/sample/cast';
import { abroad, setClock } from '../../../tests/support/clock';
import { serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useSettings } from '../settings/use-settings';
import { useGenerate } from '../week/use-generate';
import { useSwap } from '../week/use-swap';
import { usePlan } from './use-plan';

// With this the plan is not reloaded on focus or after a sync, so tests that need newer data call
// `reload` themselves.
jest.mock('expo-router', () => ({ useFocusEffect: () => {} }));
// The real `changeGoals` still runs, but as a mock, so that one test can hold its writes back.
jest.mock('@/store/goals', () => {
  const goals = jest.requireActual('@/store/goals');
  return { ...goals, changeGoals: jest.fn(goals.changeGoals) };
});

const guoguo = childId('guoguo');
const tuanzi = childId('tuanzi');
let service: TestService;

// The sync comes after the sign-in and before the child is chosen, so the sample family is on the
// phone by then.
beforeEach(async () => {
  service = await serviceForTest({ sample: true });
  await signIn(service);
  await sync();
  await setCurrentChildId(guoguo);
});
// Hooks start syncs that no test waits for. They must end before the service closes, or they would
// fail in the middle of the next test.
afterEach(async () => {
  await waitForSyncIdle();
  await service.close();
});

/**
 * Returns the live result and not its current value, so `plan.current` has to be read again after
 * each change.
 */
const shownPlan = async () => {
  const plan = renderHook(usePlan).result;
  await waitFor(() => expect(plan.current.data?.child?.id).toBe(guoguo));
  return plan;
};

test('a plan that stays open over night calls the new day today', async () => {
  // Must come before the hook is rendered, because the spy records only listeners added after it.
  const listen = jest.spyOn(AppState, 'addEventListener');
  const plan = await shownPlan();
  const today = () => plan.current.data!.days.find(({ isToday }) => isToday)?.date;
  // Picks a day by hand, so that there is a choice which the new day has to drop.
  act(() => plan.current.select(plan.current.data!.days[0]!.date));
  const tomorrow = addDays(localDate(), 1);
  setClock(`${tomorrow} 07:00`);
  // Tells each recorded listener that the app is in front again, since moving the clock alone
  // wakes nothing.
  act(() => listen.mock.calls.forEach(([, hear]) => hear('active')));
  await waitFor(() => expect(today()).toBe(tomorrow));
  expect(plan.current.selected).toBe(tomorrow);
});

test('a plan belongs to the child that it was asked for, whoever is shown when it comes', async () => {
  const before = await getLatestPlan(tuanzi);
  const { data } = (await shownPlan()).current;
  // The current child changes after the request has left and before it is answered, so the new
  // plan arrives while tuanzi is shown.
  service.between = async ({ path }, answer) => {
    if (path === '/plan') await setCurrentChildId(tuanzi);
    return answer();
  };
  const made = jest.fn();
  const { result } = renderHook(useGenerate);
  act(() => result.current.run(data!.child!, made));
  await waitFor(() => expect(made).toHaveBeenCalled());
  // Guoguo's plan has a new id, while tuanzi's is still the one from before the request.
  expect((await getLatestPlan(guoguo))!.id).not.toBe(data!.plan!.id);
  expect((await getLatestPlan(tuanzi))!.id).toBe(before!.id);
});

test('on a journey a plan begins on the day that it is there, on the other phones too', async () => {
  // The answer is made at UTC+14 and the request at UTC-12. These are 26 hours apart, so the two
  // local dates differ at any time of day.
  service.between = async (_, answer) => {
    let given!: Response;
    await abroad('Pacific/Kiritimati', async () => void (given = await answer()));
    return given;
  };
  await abroad('Etc/GMT+12', async () => void (await generatePlan(guoguo)));
  await sync();
  // `Etc/GMT+12` lies behind UTC despite its plus sign, so 12 hours are taken off. At 05:00 UTC on
  // 2 March it is 17:00 on 1 March there, and the plan has to carry 1 March.
  const there = new Date(service.service.now() - 12 * 3_600_000).toISOString().slice(0, 10);
  expect((await getLatestPlan(guoguo))!.created_at.slice(0, 10)).toBe(there);
});

test('what the service has planned is seen here too, although its answer was lost', async () => {
  // The service does its work first and only then is the answer lost. Syncs still get through, so
  // they can bring the result.
  service.between = async ({ path }, answer) => {
    const given = await answer();
    if (path.startsWith('/plan')) throw new Error('connection lost');
    return given;
  };
  // A new plan changes the id and a swap changes the content, so the two joined show either
  // change.
  const planned = async () => {
    const { id, content } = (await getLatestPlan(guoguo))!;
    return id + content;
  };
  const plan = await shownPlan();
  const generate = renderHook(useGenerate).result;
  const swap = renderHook(() => useSwap(plan.current)).result;
  const [book] = plan.current.data!.days.at(-1)!.books;
  // The swap goes first, because its book is from the plan loaded above, which generating
  // replaces.
  const requests = [
    async () => {
      // Opening and running need an `act` each, so that `run` is read from the render in which the
      // sheet is open.
      act(() => swap.current.open(book!.book_id, '', null));
      act(() => swap.current.run());
    },
    async () => act(() => generate.current.run(plan.current.data!.child!, () => {})),
  ];
  for (const request of requests) {
    const before = await planned();
    await request();
    await waitFor(async () => expect(await planned()).not.toBe(before));
  }
});

/**
 * Reads the stored plan and not the hook's data, so it shows what was really written.
 */
const plannedBooks = async () => {
  const { days = [] } = (await getLatestPlan(guoguo))!.plan;
  return days.flatMap(({ books = [] }) => books).map(({ book_id }) => book_id);
};

test('a late answer to a swap takes back no book that the other parent has swapped since', async () => {
  const plan = await shownPlan();
  const swap = renderHook(() => useSwap(plan.current)).result;
  const books = plan.current.data!.days.flatMap((day) => day.books);
  const [theirs, ours] = books.slice(-2).map(({ book_id }) => book_id) as [string, string];
  // Holds back the answer to our swap until the other parent's swap has been made and synced, so
  // the answer that arrives last describes an older plan.
  service.between = async ({ path }, answer) => {
    const given = await answer();
    if (!path.endsWith('/swap')) return given;
    // Has to be cleared before the next swap, which would otherwise be caught here as well.
    service.between = null;
    await swapPlanBook(plan.current.data!.plan!.id, theirs, null, null);
    await sync();
    return given;
  };
  act(() => swap.current.open(ours, '', null));
  act(() => swap.current.run());
  // `between` turns null once the swap has reached the service. Without this wait, the check of
  // `subject` could come too early.
  await waitFor(() => expect(service.between).toBeNull());
  await waitFor(() => expect(swap.current.subject).toBeNull());
  expect(await plannedBooks()).not.toContain(ours);
  // If the late answer simply replaced the stored plan, this book would be back.
  expect(await plannedBooks()).not.toContain(theirs);
});

test('a swapped book leaves the plan at once, although a sync has ended since the sheet opened', async () => {
  const plan = await shownPlan();
  const { result: swap, rerender } = renderHook(() => useSwap(plan.current));
  const { id, rev } = plan.current.data!.plan!;
  const books = plan.current.data!.days.flatMap((day) => day.books);
  const [theirs, ours] = books.slice(-2).map(({ book_id }) => book_id) as [string, string];
  act(() => swap.current.open(ours, '', null));
  await swapPlanBook(id, theirs, null, null);
  await sync();
  // The focus effect is mocked, so the newer revision reaches the hook only through this call.
  act(plan.current.reload);
  await waitFor(() => expect(plan.current.data!.plan!.rev).toBeGreaterThan(rev));
  // `usePlan` is rendered apart from `useSwap`, so its new data doesn't render the swap again.
  // This hands the newer plan over.
  rerender({});
  // With syncs failing, only the answer to the swap itself can take the book out of the stored
  // plan.
  service.between = async ({ path }, answer) => {
    if (path === '/sync') throw new Error('connection lost');
    return answer();
  };
  act(() => swap.current.run());
  await waitFor(() => expect(swap.current.subject).toBeNull());
  expect(await plannedBooks()).not.toContain(ours);
});

test('nothing is swapped in a plan that the other parent has replaced, and theirs comes at once', async () => {
  const told: unknown[] = [];
  failureSlot.fill((error) => void told.push(error));
  const plan = await shownPlan();
  const swap = renderHook(() => useSwap(plan.current)).result;
  act(() => swap.current.open(plan.current.data!.days.at(-1)!.books[0]!.book_id, '', null));
  // The plan is replaced after the sheet was opened, so the book to swap is from a plan that no
  // longer counts.
  const theirs = await generatePlan(guoguo);
  act(() => swap.current.run());
  await waitFor(async () => expect((await getLatestPlan(guoguo))!.id).toBe(theirs.plan_id));
  // The user is told exactly once.
  expect(told).toEqual([expect.objectContaining({ code: 'plan_not_found' })]);
});

test('the next book of a list is the one that was named, and only while the child follows it', async () => {
  await generatePlan(guoguo);
  await sync();
  const plan = await shownPlan();
  const { result: swap, rerender } = renderHook(() => useSwap(plan.current));
  // Looks the book up anew each time, because each swap puts another one in its place.
  const ofList = () =>
    plan.current.data!.days.flatMap(({ books }) => books).find(({ why }) => why?.list_id)!;
  const open = () => {
    rerender({});
    act(() => swap.current.open(ofList().book_id, '', ofList().why!));
  };
  // Holds the places in the list that were already used. If the plan has place 2 and 3 is offered,
  // the second round may offer neither 2 nor 3.
  const seen = [ofList().why!.n];
  for (let times = 0; times < 2; times += 1) {
    open();
    await waitFor(() => expect(swap.current.next).not.toBeNull());
    const { n } = swap.current.next!;
    expect(seen).not.toContain(n);
    seen.push(n);
    act(() => swap.current.run());
    // The book that comes into the plan has to be the one that was offered before the swap.
    await waitFor(() => expect(ofList().why!.n).toBe(n));
  }
  await unfollowList(guoguo, ofList().why!.list_id!);
  act(plan.current.reload);
  await waitFor(() => expect(plan.current.data!.followed).toHaveLength(1));
  open();
  // The plan still has a book from the list, but the list offers no successor any more and the
  // swap turns to the shelf.
  await waitFor(() => expect(swap.current).toMatchObject({ next: null, target: 'shelf' }));
});

test('changes one after the other all stay, also when the plan is read before they are written', async () => {
  const plan = await shownPlan();
  const write = jest.mocked(changeGoals);
  const atOnce = write.getMockImplementation()!;
  let letGo = () => {};
  const held = new Promise<void>((resolve) => (letGo = resolve));
  // Each write waits for `held`, so all changes are shown but unwritten until `letGo` is called.
  write.mockImplementation((...goals) => held.then(() => atOnce(...goals)));
  for (const minutes_per_session of [20, 25, 30]) {
    act(() => plan.current.updateGoals({ minutes_per_session }));
  }
  act(() => plan.current.updateGoals({ times_per_week: 3 }));
  // This load must wait for the pending writes; otherwise it would bring back the old goals.
  act(plan.current.reload);
  const latest = { minutes_per_session: 30, times_per_week: 3 };
  // A fixed wait, because the right values are shown from the start and `waitFor` would pass
  // before a premature load could do harm.
  await act(() => new Promise((resolve) => setTimeout(resolve, 500)));
  expect(plan.current.data!.goals).toMatchObject(latest);
  // The other parent's change arrives before these ones are written.
  const theirs = { focuses: ['english'] };
  // Each write carries only its own change, so the other parent's `focuses` must outlast all four.
  await saveGoalsForChild(guoguo, { ...DEFAULT_GOALS, ...theirs });
  letGo();
  const all = { ...latest, ...theirs };
  await waitFor(async () => expect(await getGoalsForChild(guoguo)).toMatchObject(all));
  // The goals are compared once more after loading ends, when they come from the store and no
  // longer from the changes shown ahead.
  await waitFor(() => expect(plan.current.load.loading).toBe(false));
  expect(plan.current.data!.goals).toMatchObject(latest);
});

test('the settings close when the right to plan is taken away meanwhile', async () => {
  const plan = (await shownPlan()).current;
  const options = { plan, solo: true, generating: false, fly: () => {} };
  // The right to plan is the hook's only changing input, so the rerender with false is what closes
  // the settings.
  const { result, rerender } = renderHook(
    (canPlan: boolean) => useSettings({ ...options, canPlan }),
    {
      initialProps: true,
    },
  );
  act(() => result.current.openAt('main'));
  expect(result.current.open).toBe(true);
  rerender(false);
  expect(result.current.open).toBe(false);
});
