/*
 * Checks the moment between two books, when the link of the first is known and that of the second
 * isn't.
 */
import { renderHook, waitFor } from '@testing-library/react-native';

import { bookPreview } from '@/api/books';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';

import { idOf } from '../../../service/catalogue/books';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useBookShareUrl } from './book-share-url';
import { SHARE_URL } from './share-card';

/**
 * Saves the previewed book first and reads it back, since the hook takes a book as the store holds
 * it.
 */
const bookOf = async (key: string): Promise<Book> =>
  (await getBook(await saveSharedBook((await bookPreview(idOf(key))).book)))!;

test('the next book doesn’t print the former one’s link while its own is on the way', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const [ducks, thunder] = [await bookOf('ducks'), await bookOf('thunder')];
  const { result, rerender } = renderHook(
    ({ book }: { book: Book }) => useBookShareUrl(book, null, true, 'en'),
    { initialProps: { book: ducks } },
  );
  await waitFor(() => expect(result.current).toContain(ducks.isbn));
  // Calling `signs` settles the promise that holds the answers back.
  let signs = () => {};
  const signed = new Promise<void>((done) => (signs = done));
  // Set only after the first link has come, so that just the second book's answer waits.
  service.between = (_, answer) => signed.then(answer);
  rerender({ book: thunder });
  // Read right after the rerender: the kept link belongs to other names, so the hook falls back to
  // the site's address.
  expect(result.current).toBe(SHARE_URL);
  signs();
  await waitFor(() => expect(result.current).toContain(thunder.isbn));
});
