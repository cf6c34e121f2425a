/*
 * Runs `defaultSetTitle` against a table in which each row holds the rule it shows, the expected
 * name and the books. One test body serves the whole table, so a new rule needs no more than a new
 * row.
 */
import { defaultSetTitle } from './default-title';

interface Named {
  title: string;
  series?: string;
  author?: string;
}

/**
 * A plain string stands for a book that has only a title. The nulls come before the spread, so a
 * series or author given in the row replaces them.
 */
const nameOf = (...books: (Named | string)[]) =>
  defaultSetTitle(
    books.map((book) => ({
      series: null,
      author: null,
      ...(typeof book === 'string' ? { title: book } : book),
    })),
  );

test.each<[string, string, (Named | string)[]]>([
  [
    'the series before all else',
    'Bears',
    [
      { title: 'Owl One', series: 'Bears ' },
      { title: 'Owl Two', series: 'Bears' },
    ],
  ],
  [
    'whole words that begin every title',
    'Frog and Toad',
    ['Frog and Toad Together', 'Frog and Toad Are Friends'],
  ],
  ['no half a word', 'Sam', ['Sam Cats', 'Sam Cars']],
  ['no number of a volume', '小猪上学', ['小猪上学 第1册', '小猪上学 第12册', '小猪上学（三）']],
  ['nor its counter', '海底', ['海底：1 集', '海底 2集']],
  ['what every title ends with', '的秘密', ['大象的秘密', '1 蚂蚁的秘密']],
  [
    'the author, where only "the" is shared',
    'Ann',
    [
      { title: 'The Cat', author: 'Ann' },
      { title: 'The Dog', author: 'Ann' },
    ],
  ],
  ['nothing where one sign is shared', '', ['大树', '大海']],
  ['the series of a single book', 'Bears', [{ title: 'Owl', series: 'Bears', author: 'Ann' }]],
  ['the author of a single book', 'Ann', [{ title: 'Owl', author: ' Ann ' }]],
  ['nothing for no book', '', []],
])('a new set is named after %s', (_, name, books) => {
  expect(nameOf(...books)).toBe(name);
});
