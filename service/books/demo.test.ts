/*
 * Asks for the demo as an English guest and checks that the titles at the front of each list
 * contain no Chinese characters.
 */
import { type DemoBooks } from '@/api/wire/demo';

import { testService } from '../test-client';

test('a guest who reads English finds the English books first', async () => {
  const { api, close } = await testService();
  const answer = await fetch(`${api}/demo/books`, { headers: { 'X-UI-Lang': 'en' } });
  const { items } = (await answer.json()) as DemoBooks;
  await close();
  const first = ['shelf', 'shelf2', 'wish'].flatMap((role) =>
    items.filter((item) => item.role === role).slice(0, 10),
  );
  const titles = first.map(({ book }) => book.title);
  // An empty answer would pass the next check; the lists give 10, 10 and 2.
  expect(titles.length).toBeGreaterThan(20);
  expect(titles.join().match(/\p{Script=Han}+/gu)).toBeNull();
});
