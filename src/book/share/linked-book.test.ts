import { getBook } from '@/store/books';
import { saveSharedBooks } from '@/store/catalogue';

import { ENTRIES, idOf, isbnOf } from '../../../service/catalogue/books';
import { getBook as catalogued, wireBook } from '../../../service/books/catalogue';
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
