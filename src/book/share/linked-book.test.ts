/*
 * Checks where `findLinkedBook` leads, against a test service whose answers are changed or cut off
 * through `between`. The tests cover the order in which it looks, first on the phone and then at
 * the service, and the repeated asking while a name is still missing. Where that asking has to
 * wait, the test doesn't await the search but moves the clock until a result is there.
 */
import { scanIsbn } from '@/api/scanning';
import { getBook } from '@/store/books';
import { saveSharedBooks } from '@/store/catalogue';

import { ENTRIES, idOf, isbnOf } from '../../../service/catalogue/books';
import {
  getBook as catalogued,
  insertBook,
  updateBook,
  wireBook,
} from '../../../service/books/catalogue';
import { passTimeUntil } from '../../../tests/support/clock';
import { insert, insertBooks } from '../../../tests/support/rows';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { findLinkedBook } from './linked-book';

test('a link opens the set or the volume that it names, also without the service', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const isbn = isbnOf(ENTRIES.find(({ key }) => key === 'flaps')!);
  // An entry's `set` holds the key of its set and the volume's number, so this is volume 2.
  const volume = ENTRIES.find(({ set }) => set?.[0] === 'flaps' && set[1] === 2)!;

  // The phone doesn't know the volume yet, so the link leads to the set, which this call also
  // saves.
  expect(await findLinkedBook(isbn, '2')).toBe(idOf('flaps'));
  expect(await getBook(idOf('flaps'))).toMatchObject({ isbn });

  // Now the phone knows the volume, and the same link has to reach it without an answer from the
  // service.
  await saveSharedBooks([wireBook(catalogued(service.service.db, idOf(volume.key))!)]);
  service.between = () => Promise.reject(new Error('offline'));
  expect(await findLinkedBook(isbn, '2')).toBe(idOf(volume.key));
  // A volume that isn't a positive whole number is ignored, and the set opens.
  expect(await findLinkedBook(isbn, 'x')).toBe(idOf('flaps'));
  // With nothing on the phone to fall back on, the service's error is passed on instead of null,
  // which would mean that the book is unknown.
  await expect(findLinkedBook('9799999999990')).rejects.toThrow();
  await service.close();
});

test('an ISBN that several books carry leads to the one at home, also without the service', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const printed_isbn = '9799900000018';
  // Both books carry the same printed ISBN, and the first one inserted is expected while neither
  // is at home.
  const [first] = ['Bear', 'Hare'].map((title) =>
    insertBook(service.service, { title, printed_isbn }),
  );
  expect(await findLinkedBook(printed_isbn)).toBe(first!.id);
  service.between = () => Promise.reject(new Error('offline'));
  await insertBooks({ id: 'ours', title: '小猫', shelved: true });
  // This fact ties the ISBN to the family's own book, which is on the shelf and so comes before
  // the book found earlier.
  await insert('family_book_facts', {
    id: 'seen',
    book_id: 'ours',
    field: 'printed_isbn',
    value: printed_isbn,
  });
  expect(await findLinkedBook(printed_isbn)).toBe('ours');
  await service.close();
});

test('a link to a book that only its sender has named leads to none, once it was looked for', async () => {
  const service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
  const isbn = '9799900000018';
  insertBook(service.service, { isbn, title: '小熊的一天', family_id: 'the sender’s' });
  // Stays undefined while the search runs, since null is itself a result.
  let found: string | null | undefined;
  // Not awaited, because the search pauses 2000 ms before it asks again, and only `passTimeUntil`
  // lets that time go by.
  void findLinkedBook(isbn).then((id) => (found = id));
  await passTimeUntil(() => found !== undefined, service);
  expect(found).toBeNull();
  jest.useRealTimers();
  await service.close();
});

test('a book is found at the first try once Open Library answers again', async () => {
  const service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
  const isbn = '9799900000018';
  const { book_id: id } = await scanIsbn(isbn);
  // Nobody looks for the name any more. The lookup makes the service ask once again, and the name
  // comes right after the lookup's answer.
  service.service.db.run('DELETE FROM later');
  service.between = async (_, answer) => {
    const reply = await answer();
    // The name is written after the reply was made, so this first reply still lacks it and only
    // the next lookup can bring it.
    updateBook(service.service.db, id!, { title: 'Goodnight Moon' });
    return reply;
  };
  let found: string | null | undefined;
  void findLinkedBook(isbn).then((one) => (found = one));
  await passTimeUntil(() => found !== undefined, service);
  expect(found).toBe(id);
  jest.useRealTimers();
  await service.close();
});
