/*
 * Runs `explainWord` against a test service and the local database, with `between` stepping in
 * before an answer is given, to change the word or make the lookup fail.
 */
import { resetLocalData } from '@/store/db';
import { addFamilyVocab, getFamilyVocab, updateFamilyVocab } from '@/store/vocabulary';
import { waitForSyncIdle } from '@/sync';

import { answerOf, serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { explainWord } from './explain-word';

let service: TestService;
beforeAll(async () => {
  service = await serviceForTest();
  await signIn(service);
});
// `explainWord` starts a sync without waiting for it, so the service may close only once that has
// come to rest.
afterAll(async () => {
  await waitForSyncIdle();
  await service.close();
  await resetLocalData();
});

test('a late answer doesn’t explain what the word has become meanwhile', async () => {
  const id = await addFamilyVocab('b', 'lantern', null);
  // The word changes after the lookup was sent but before its answer arrives. The result is still
  // true, although nothing is stored.
  service.between = async ({ path }, answer) => {
    if (path === '/vocab/lookup') await updateFamilyVocab(id, { word: 'kite' });
    return answer();
  };
  expect(await explainWord(id, 'zh')).toBe(true);
  service.between = null;
  expect(await getFamilyVocab(id)).toMatchObject({ word: 'kite', senses: null });
  await explainWord(id, 'zh');
  expect(await getFamilyVocab(id)).toMatchObject({ meaning_zh: '风筝', meaning_source: 'dict' });
});

test('a word that nobody could explain waits for the next time', async () => {
  const id = await addFamilyVocab('b', 'moon', null);
  // Only the lookup fails; other requests are answered as usual.
  service.between = async ({ path }, answer) =>
    path === '/vocab/lookup' ? answerOf(503) : answer();
  expect(await explainWord(id, 'zh')).toBe(false);
  service.between = null;
  expect((await getFamilyVocab(id))?.senses).toBeNull();
});
