/*
 * Runs the routes for editions, wishes and related books against a test service with a few made-up
 * books. Both tests get a signed-in family from `shelfOf`, add books to the database directly, and
 * then look at what the routes answer.
 */
import { testService } from '../test-client';
import { insertBook, makeKnown } from './catalogue';

const shelfOf = async () => {
  const { service, signIn, close } = await testService();
  const mum = await signIn('13800000001');
  const { id: family } = (await mum.get('/me')).body.family;
  // `/books/related` searches known books, so inserting a book isn't enough: the family has to
  // know it as well.
  const add = (id: string, title: string, more = {}) => {
    insertBook(service, { id, title, author: 'Ida Marsh', ...more });
    makeKnown(service.db, family, id);
  };
  return { mum, add, close };
};

test('title and author tell editions, also those in a box, but a box is none of its first book', async () => {
  const { mum, add, close } = await shelfOf();
  const volume = (box: string) => ({ kind: 'volume', parent_id: box, volume_no: 1 });
  add('new', 'The Moss Tales', { isbn: '9787000000017' });
  add('old', 'THE MOSS TALES /', { author: '[英] Ida Marsh 著', isbn: '9787000000031' });
  add('namesake', 'The Moss Tales', { author: 'Tom Reed' });
  for (const box of ['box', 'gift']) add(box, 'The moss tales', { kind: 'set' });
  add('first', 'The moss tales', { isbn: '9787000000024', ...volume('box') });
  for (const box of ['box', 'gift']) add(`${box}-1`, 'Book 1', volume(box));

  const editions = async (id: string) =>
    (await mum.get(`/books/${id}/editions`)).body.editions.map((one: { id: string }) => one.id);
  // `old` matches despite its capitals, its slash and the additions to its author. `namesake` has
  // another author, and the boxes share the title but are sets.
  expect(await editions('new')).toEqual(['old', 'first']);
  expect(await editions('first')).toEqual(['new', 'old']);
  expect(await editions('box')).toEqual(['gift']);
  // `gift-1` has the same title and author, but “Book 1” doesn't make it an edition.
  expect(await editions('box-1')).toEqual([]);

  await mum.post('/books/first/shelf');
  const wishes = ['new', 'gift', 'namesake'].map((id) => ({ id, book_id: id, client_rev: 0 }));
  await mum.sync({ wishlist: wishes });
  const { items } = (await mum.get('/wishlist/other-editions')).body;
  // `toMatchObject` also compares the array's length, so `gift` and `namesake` must get no hint.
  expect(items).toMatchObject([{ book_id: 'new', edition: { id: 'first' } }]);
  await close();
});

// Words have to match as words: “Owls” finds “An Owl’s Day” but not “Bowl”, and the “for” in the
// last text mustn't find “Fox, for Us”.
test.each([
  ['Learn about dinosaurs', ['dino']],
  ['Owls, foxes', ['owls', 'fox']],
  ['认识恐龙', ['long']],
  ['The books for bees', []],
])('where nobody has evaluated a book, its title relates it to “%s”', async (text, ids) => {
  const { mum, add, close } = await shelfOf();
  const titles = {
    dino: 'The Dinosaur Who Learned About Us',
    owls: 'An Owl’s Day',
    bowl: 'How to Be a Bowl',
    fox: 'Fox, for Us',
    long: '我的小恐龙',
  };
  for (const [id, title] of Object.entries(titles)) add(id, title);
  const { books } = (await mum.post('/books/related', { text })).body;
  // The route also searches the books known to everybody, so others may turn up in the answer.
  // They are dropped here.
  const found = books.map(({ id }: { id: string }) => id).filter((id: string) => id in titles);
  expect(found.sort()).toEqual([...ids].sort());
  await close();
});
