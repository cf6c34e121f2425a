/*
 * Tests the search for a book's volumes against a test service whose answers each test can lose,
 * replace or hold back. The searches run outside any page, so the tests start them by book id and
 * watch them through subscribeAiSplit. They cover a lost connection, a book whose id changes under
 * way, and a change of user during a search.
 */
import { AppState } from 'react-native';

import { addLocalBook } from '@/store/scanned-books';
import { bookIdNow, syncFresh } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { answerOf, serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { told } from '../../../tests/support/told';
import {
  dismissAiSplitProposal,
  type SplitState,
  startAiSplit,
  subscribeAiSplit,
} from '../page/ai-split';

const flaps = idOf('flaps');
/**
 * The service's form of the answer, and below it the form that the page gets. The count of 6 is
 * taken over as told, not counted from the single volume listed.
 */
const found = { volumes: [{ no: 1, title: 'Hats' }], volume_count: 6 };
const proposal = { volumes: found.volumes, count: 6 };
let service: TestService;

beforeEach(async () => {
  AppState.currentState = 'active';
  service = await serviceForTest();
  await signIn(service);
  await syncFresh();
});
afterEach(() => service.close());

/**
 * Subscribes and leaves at once. This relies on the listener being called during subscribing;
 * otherwise now would still be undefined.
 */
const stateOf = (bookId: string) => {
  let now: SplitState | undefined;
  subscribeAiSplit(bookId, (state) => (now = state))();
  return now!;
};
/**
 * Resolves at the first state that isn't busy, even the one given on subscribing. So call it only
 * after the search has started.
 */
const ended = (bookId: string) =>
  new Promise<void>((resolve) => {
    subscribeAiSplit(bookId, ({ busy }) => !busy && resolve());
  });

test('a search for volumes survives a lost answer, runs once, and is kept for the page', async () => {
  let isLost = true;
  service.between = async (request, answer) => {
    if (!request.path.endsWith('/split')) return answer();
    if (isLost) {
      isLost = false;
      throw new Error('The network connection was lost.');
    }
    return answerOf(200, found);
  };
  const states: boolean[] = [];
  const leave = subscribeAiSplit(flaps, ({ busy }) => states.push(busy));
  startAiSplit(flaps, 'Flaps');
  // The second start must join the running search. The two requests counted below are the lost one
  // and its repeat, not one for each start.
  startAiSplit(flaps, 'Flaps');
  await ended(flaps);
  leave();
  expect(states).toEqual([false, true, false]);
  expect(service.heard.filter((one) => one.endsWith('/split'))).toHaveLength(2);
  expect(stateOf(flaps).proposal).toEqual(proposal);
  dismissAiSplitProposal(flaps);
  expect(stateOf(flaps).proposal).toBeNull();
});

test('a book made offline has its volumes under the id that it gets on the way', async () => {
  service.between = async (request, answer) =>
    request.path.endsWith('/split') ? answerOf(200, found) : answer();
  const { id } = await addLocalBook({ isbn: null, title: 'Box' });
  startAiSplit(id, 'Box');
  // Gives queued work its turn until the book has its new id; only then can the state be looked up
  // under it.
  while (bookIdNow(id) === id) await new Promise(setImmediate);
  await ended(bookIdNow(id));
  expect([stateOf(bookIdNow(id)), stateOf(id)]).toEqual([
    { busy: false, proposal },
    { busy: false, proposal: null },
  ]);
});

test('the next family can look for the same volumes, and hears nothing of the last search', async () => {
  // Holds one release function for each search that has reached the service, in order of arrival.
  const answers: (() => void)[] = [];
  service.between = async (request, answer) => {
    if (!request.path.endsWith('/split')) return answer();
    await new Promise<void>((resolve) => answers.push(resolve));
    return answerOf(200, found);
  };
  const asked = async (times: number) => {
    while (answers.length < times) await new Promise(setImmediate);
  };
  startAiSplit(flaps, 'Flaps');
  await asked(1);
  await signIn(service, '13800000002');
  await told();
  expect(stateOf(flaps).busy).toBe(false);
  startAiSplit(flaps, 'Flaps');
  await asked(2);
  // Releases the first user's answer while the second search is still waiting. It must neither end
  // that search nor fill in its proposal.
  answers[0]!();
  expect(await told()).toEqual([]);
  expect(stateOf(flaps)).toEqual({ busy: true, proposal: null });
  answers[1]!();
  await ended(flaps);
  expect(stateOf(flaps).proposal).toEqual(proposal);
});
