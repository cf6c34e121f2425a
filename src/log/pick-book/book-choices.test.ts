/*
 * Checks that a typed title finds its book without the punctuation or spaces, also by a part of
 * it, and that a typed ISBN finds it too.
 */
import { manualChoices } from './book-choices';

test.each([
  ['晚安大猩猩', '晚安，大猩猩'],
  ['安东尼布朗', '安东尼·布朗的动物园'],
  ['DK博物馆', 'DK 博物馆'],
  ['9787532757121', '一本扫出来的书'],
])('by hand, “%s” logs “%s”', (typed, title) => {
  const books = [
    { id: 'other', title: '博物馆，晚安', isbn: null },
    { id: 'wanted', title, isbn: '9787532757121' },
  ];
  const shelf = {
    books: books.map((book) => ({ ...book, cover_url: null })),
    setIds: new Set<string>(),
  };
  expect(manualChoices(shelf, [], typed)).toMatchObject([{ id: 'wanted' }]);
});
