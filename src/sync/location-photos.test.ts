import { setServerUrl } from '@/api/server';
import { setToken } from '@/api/token';
import { getDb, resetLocalData } from '@/store/db';
import { listPendingLocationPhotos, saveLocalPhoto } from '@/store/location-photos';

import { insert } from '../../tests/support/rows';
import { answerOf, strangersAnswer } from '../../tests/support/service';

import { pushLocationPhotos } from './location-photos';

test('a picture that is refused is given up, one that could not be sent waits', async () => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  await resetLocalData();
  await setServerUrl('https://books.example');
  await setToken('secret');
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
  expect(asked).toEqual(places.slice(0, 5));
  const waiting = (await listPendingLocationPhotos()).map(({ location_id: id }) => id);
  expect(waiting).toEqual(places.slice(2));

  // What a proxy has refused doesn't go out with every sync.
  asked.length = 0;
  await pushLocationPhotos();
  expect(asked).toEqual(['lost', 'forbidden']);
});
