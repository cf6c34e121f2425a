/*
 * Checks what becomes of pictures of places that are refused, slow, or left over from another
 * family. The first test replaces `fetch` and answers by place. The others sign in to a test
 * service that holds back photo requests until `arrive` is called, let time pass with
 * `passTimeUntil`, and go back to real timers before they wait for uploads.
 */
import { waitFor } from '@testing-library/react-native';

import { setServerUrl } from '@/api/server';
import { setToken } from '@/api/token';
import { upsertChild } from '@/store/children';
import { getDb, resetLocalData } from '@/store/db';
import { listPendingLocationPhotos, saveLocalPhoto } from '@/store/location-photos';
import { createLocation, deleteLocation } from '@/store/locations';

import { passTimeUntil } from '../../tests/support/clock';
import { plainPhoto } from '../../tests/support/photos';
import { insert, rowsOf } from '../../tests/support/rows';
import { answerOf, serviceForTest, strangersAnswer } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';

import { syncFresh } from './engine';
import { pushLocationPhotos } from './location-photos';

beforeEach(resetLocalData);

test('a picture that is refused is given up, one that could not be sent waits', async () => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  await setServerUrl('https://books.example');
  await setToken('secret');
  // The order matters: pictures are tried in this order, and each name stands for the answer it
  // gets.
  const places = ['sent', 'refused', 'too-large', 'lost', 'forbidden', 'after'];
  const db = await getDb();
  for (const id of places) {
    await insert('book_locations', { id, name: id, rev: 3 });
    await saveLocalPhoto(db, id, 'QUJD');
  }
  const asked: string[] = [];
  globalThis.fetch = (async (url: string) => {
    const place = places.find((id) => url.includes(`/${id}/`));
    if (!place) return answerOf(200);
    asked.push(place);
    if (place === 'too-large') return strangersAnswer(413);
    if (place === 'lost') throw new Error('The network connection was lost');
    return answerOf({ refused: 413, forbidden: 403 }[place] ?? 200);
  }) as typeof fetch;

  await pushLocationPhotos();
  // The 403 for `forbidden` ends the round, so `after` is not even tried.
  expect(asked).toEqual(places.slice(0, 5));
  const waiting = (await listPendingLocationPhotos()).map(({ location_id: id }) => id);
  // `refused` and `too-large` both got a 413, but only the service's own answer makes the phone
  // give up a picture.
  expect(waiting).toEqual(places.slice(2));

  // What a proxy has refused doesn't go out with every sync.
  asked.length = 0;
  await pushLocationPhotos();
  // `too-large` is resting and is passed over, `lost` gets another try, and the 403 ends this
  // round too.
  expect(asked).toEqual(['lost', 'forbidden']);
});

/** A signed-in phone whose photos arrive only after a call of `arrive`. */
async function onThinConnection() {
  const service = await serviceForTest();
  await signIn(service);
  let arrive = () => {};
  // A promise runs its function at once, so `arrive` is already the real one when it is returned
  // below.
  const arrived = new Promise<void>((resolve) => (arrive = resolve));
  service.between = async ({ path }, answer) => {
    if (path.endsWith('/photo')) await arrived;
    return answer();
  };
  const photos = () => service.heard.filter((request) => request.endsWith('/photo')).length;
  return { service, photos, arrive };
}

const idle = async () => {};

/** Returns how many seconds the sync has taken. */
async function syncs(): Promise<number> {
  const start = Date.now();
  let isOver = false;
  // Not awaited, because time has to be moved on while the sync runs.
  void syncFresh().then(() => (isOver = true));
  await passTimeUntil(() => isOver, { idle });
  return (Date.now() - start) / 1000;
}

test('while a photo takes minutes, all else is synced, and a place that is gone sends none', async () => {
  const { photos, arrive } = await onThinConnection();
  for (const name of ['Hall', 'Attic']) await createLocation(name, await plainPhoto());
  const seconds = [await syncs()];
  // The first photo is still held back here, so this one can't have its turn before the place is
  // deleted.
  const mistake = await createLocation('Mistake', await plainPhoto());
  await upsertChild({ name: 'Mia', birthday: null });
  seconds.push(await syncs());
  await deleteLocation(mistake);
  const later = Date.now() + 300_000;
  await passTimeUntil(() => Date.now() > later, { idle });
  const sent = photos();
  jest.useRealTimers();
  arrive();

  expect(Math.max(...seconds)).toBeLessThan(10);
  expect(await rowsOf('children', 'dirty = 0')).toMatchObject([{ name: 'Mia' }]);
  await waitFor(async () => expect(await listPendingLocationPhotos()).toEqual([]));
  // One request in over five minutes, since pictures go one after the other. Then the second of
  // the two remaining places follows, and none for `Mistake`.
  expect([sent, photos()]).toEqual([1, 2]);
});

test('the photos of the next family don’t wait for one of the last', async () => {
  const { service, photos, arrive } = await onThinConnection();
  await createLocation('Hall', await plainPhoto());
  await syncs();
  jest.useRealTimers();
  // Another family means another scope epoch, so `pushLocationPhotos` starts a new attempt and
  // doesn't share the one that hangs.
  await signIn(service, '13800000002');
  await createLocation('Attic', await plainPhoto());
  await syncs();
  jest.useRealTimers();
  // The second photo must go out while the first is still held. `finally` releases both even if
  // that fails.
  await waitFor(() => expect(photos()).toBe(2)).finally(arrive);
  await waitFor(async () => expect(await listPendingLocationPhotos()).toEqual([]));
});
