/*
 * Runs a search for volumes against a test service that loses its first answer, and checks the
 * states told to a subscriber, the number of requests and the stored proposal.
 */
import { AppState } from 'react-native';

import { syncFresh } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import {
  aiSplitProposal,
  dismissAiSplitProposal,
  startAiSplit,
  subscribeAiSplit,
} from './ai-split';

test('a search for volumes survives a lost answer, runs once, and is kept for the page', async () => {
  // Asking again waits until the app is active; without this the retry could hang.
  AppState.currentState = 'active';
  const service = await serviceForTest();
  await signIn(service);
  await syncFresh();
  const id = idOf('flaps');
  const found = { volumes: [{ no: 1, title: 'Hats' }], volume_count: 6 };
  let isLost = true;
  service.between = async (request, answer) => {
    if (!request.path.endsWith('/split')) return answer();
    if (isLost) {
      isLost = false;
      throw new Error('The network connection was lost.');
    }
    // The service still handles the second request, but its reply is replaced by the finding
    // above.
    return { ...(await answer()), status: 200, text: async () => JSON.stringify(found) };
  };
  const states: boolean[] = [];
  const done = new Promise<void>((resolve) => {
    subscribeAiSplit(id, ({ busy }) => {
      states.push(busy);
      // The first call comes on subscribing, when nothing runs yet, so it must not count as the
      // end.
      if (states.length > 1 && !busy) resolve();
    });
  });
  startAiSplit(id, 'Flaps');
  startAiSplit(id, 'Flaps');
  await done;
  expect(states).toEqual([false, true, false]);
  // The lost request and its repetition. A second search from the doubled start would add to them.
  expect(service.heard.filter((one) => one.endsWith('/split'))).toHaveLength(2);
  expect(aiSplitProposal(id)).toEqual({ volumes: found.volumes, count: 6 });
  dismissAiSplitProposal(id);
  expect(aiSplitProposal(id)).toBeNull();
  await service.close();
});
