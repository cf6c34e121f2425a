import { getBook } from '@/store/books';
import { saveSharedBooks } from '@/store/catalogue';

import { ENTRIES, idOf, isbnOf } from '../../../service/catalogue/books';
import { getBook as catalogued, insertBook, wireBook } from '../../../service/books/catalogue';
import { passTimeUntil } from '../../../tests/support/clock';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { findLinkedBook } from './linked-book';

test('a link opens the set or the volume that it names, also without the service', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const isbn = isbnOf(ENTRIES.find(({ key }) => key === 'flaps')!);
  const volume = ENTRIES.find(({ set }) => set?.[0] === 'flaps' && set[1] === 2)!;

  expect(await findLinkedBook(isbn, '2')).toBe(idOf('flaps'));
  expect(await getBook(idOf('flaps'))).toMatchObject({ isbn });

  await saveSharedBooks([wireBook(catalogued(service.service.db, idOf(volume.key))!)]);
  service.between = () => Promise.reject(new Error('offline'));
  expect(await findLinkedBook(isbn, '2')).toBe(idOf(volume.key));
  expect(await findLinkedBook(isbn, 'x')).toBe(idOf('flaps'));
  await expect(findLinkedBook('9799999999990')).rejects.toThrow();
  await service.close();
});

test('a link to a book that only its sender has named leads to none, once it was looked for', async () => {
  const service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
  const isbn = '9799900000018';
  insertBook(service.service, { isbn, title: '小熊的一天', family_id: 'the sender’s' });
  let found: string | null | undefined;
  void findLinkedBook(isbn).then((id) => (found = id));
  await passTimeUntil(() => found !== undefined, service);
  expect(found).toBeNull();
  jest.useRealTimers();
  await service.close();
});
