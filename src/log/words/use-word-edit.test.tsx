/*
 * Runs `useWordEdit` against the real local store to check that late results and foreign changes
 * end up in the right place. The first two tests hold back the service's answer to the page photo
 * with a promise, which lets them save, cancel or reopen the form before `finish` releases it. The
 * last one needs no service: it changes the row in the store while the form is open.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { getCapsuleState } from '@/capsule';
import { resetLocalData } from '@/store/db';
import { addFamilyVocab, getFamilyVocab, updateFamilyVocab } from '@/store/vocabulary';
import { waitForSyncIdle } from '@/sync';

import { photoFile, plainPhoto } from '../../../tests/support/photos';
import { answerOf, serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useWordEdit } from './use-word-edit';

// Jest lifts this call above the imports, so the arrow function is needed: it reads `mockPick`
// only when a photo is picked, after the constant below has been set.
jest.mock('@/platform/picker', () => ({ pickPhotos: () => mockPick() }));
jest.mock('@/platform/picture-size', () => ({
  pictureSize: async () => ({ width: 3, height: 4 }),
}));
const mockPick = jest.fn();

test('a word that is saved while its page is still being read gets the photo and the line', async () => {
  await resetLocalData();
  const service = await serviceForTest();
  await signIn(service);
  const word = await getFamilyVocab(await addFamilyVocab('book', 'lantern', null));
  mockPick.mockResolvedValue({ kind: 'ok', photos: [{ uri: await photoFile(plainPhoto()) }] });
  let finish = () => {};
  const isRead = new Promise<void>((resolve) => (finish = resolve));
  const page = { photo_url: '/page', sentence: 'The lantern glows.', lines: [], others: [] };
  // Only the request for the page photo waits; the others get their usual answer, so signing in
  // and syncing go on.
  service.between = async ({ path }, answer) => {
    if (!path.endsWith('/page-photo')) return answer();
    await isRead;
    return answerOf(200, page);
  };

  const { result, unmount } = renderHook(() => useWordEdit(word, () => {}));
  act(() => result.current.start());
  act(() => result.current.photograph());
  // `reading` turns true once the request's promise is in the state. A save before that would have
  // nothing to hand on.
  await waitFor(() => expect(result.current.reading).toBe(true));
  act(() => result.current.save());
  await waitFor(() => expect(result.current.form).toBeNull());
  // With the hook gone before the answer comes, the photo and the line can reach the word only
  // through the store.
  unmount();
  finish();
  const { photo_url, sentence } = page;
  await waitFor(async () =>
    expect(await getFamilyVocab(word!.id)).toMatchObject({ photo_url, sentence }),
  );
  await waitForSyncIdle();
  await service.close();
});

test.each([
  ['was cancelled', 'cancel', null],
  ['gets lost after the word was saved', 'save', '词记下了，那页照片没读出来，再拍一张'],
] as const)('a page photo that %s leaves the old one', async (_, close, told) => {
  await resetLocalData();
  const service = await serviceForTest();
  await signIn(service);
  const id = await addFamilyVocab('book', 'lantern', null, { photo_url: '/old' });
  const word = await getFamilyVocab(id);
  mockPick.mockResolvedValue({ kind: 'ok', photos: [{ uri: await photoFile(plainPhoto()) }] });
  let finish = () => {};
  const isRead = new Promise<void>((resolve) => (finish = resolve));
  // After a cancel the answer succeeds with a new photo, which must be ignored. After a save it
  // fails, which must be told in a notice.
  service.between = async ({ path }, answer) => {
    if (!path.endsWith('/page-photo')) return answer();
    await isRead;
    return close === 'save' ? answerOf(503) : answerOf(200, { photo_url: '/new', lines: [] });
  };

  const { result } = renderHook(() => useWordEdit(word, () => {}));
  act(() => result.current.start());
  act(() => result.current.photograph());
  const asked = 'POST /books/book/vocab/page-photo';
  // The form may close only when the request is under way, or there would be no late answer to
  // test.
  await waitFor(() => expect(service.heard).toContain(asked));
  act(() => result.current[close]());
  await waitFor(() => expect(result.current.form).toBeNull());
  // Opens a second form before the answer to the first one arrives, so a mix-up of the two would
  // show.
  act(() => result.current.start());
  await act(async () => {
    finish();
    await service.idle();
    // Gives the promise callbacks that are still queued a turn, so a wrong change would be in the
    // form before it is checked.
    await new Promise(setImmediate);
  });
  expect(result.current.form?.photo?.path).toBe('/old');
  expect(getCapsuleState().notice?.title ?? null).toBe(told);
  await waitForSyncIdle();
  await service.close();
});

test('a word that the other parent corrects while it is open here stays corrected', async () => {
  await resetLocalData();
  const id = await addFamilyVocab('book', 'lantren', null);
  const read = () => getFamilyVocab(id);
  // A `let`, so that the hook gets the corrected row on the next render while its form still holds
  // the old one.
  let word = await read();
  const { result, rerender } = renderHook(() => useWordEdit(word, () => {}));
  act(() => result.current.start());
  const theirs = { word: 'lantern', meaning_zh: '灯笼' };
  await updateFamilyVocab(id, theirs);
  word = await read();
  rerender(null);
  // The form still says 'lantren', as does the row it was opened with. The word therefore counts
  // as unchanged and must not overwrite the correction.
  act(() => result.current.change({ page: '7' }));
  act(() => result.current.save());
  await waitFor(() => expect(result.current.form).toBeNull());
  expect(await read()).toMatchObject({ ...theirs, page_no: 7 });
});
