/*
 * Checks which of the volumes named by the model get through the split route, and which count
 * comes with them. One service, library and model serve all tests, so a test sets the model's
 * answer before it asks. The last test changes what the library says and doesn't put it back, so
 * tests that need search results belong before it.
 */
import { insertBook } from '../catalogue';
import { type Person, testService } from '../../test-client';
import { testLibrary } from '../../test-library';
import { testModel } from '../../test-model';

const [FRIENDS, TOGETHER, ALL_YEAR] = [
  'Frog and Toad Are Friends',
  'Frog and Toad Together',
  'Frog and Toad All Year',
];
const by = 'Arnold Lobel';
const same = (...titles: string[]) => titles.map((title) => ({ title, original: title }));

let library: Awaited<ReturnType<typeof testLibrary>>;
let model: Awaited<ReturnType<typeof testModel>>;
let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
beforeAll(async () => {
  library = await testLibrary();
  // The box set itself is among the library's books, so its absence from a result shows that the
  // service filters out sets, not that the library lacks it. “Frog and Toad at Sea” is left out on
  // purpose, as a title that can't be confirmed.
  library.docs = [FRIENDS, TOGETHER, ALL_YEAR, 'Frog and Toad Box Set'].map((title, at) => ({
    title,
    author_name: [by],
    isbn: [`978006444020${at}`],
  }));
  model = await testModel();
  const { url: openLibrary } = library;
  service = await testService({ openLibrary, model: model.setting, pause: 0 });
  mum = await service.signIn('13800000001');
});
afterAll(async () => {
  await service.close();
  await library.close();
  await model.close();
});

/**
 * Gives the titles and the count as a pair on success, and the bare refusal code otherwise, so
 * that one table can expect either.
 */
const split = async (title: string, author: string | null = by) => {
  const { id } = insertBook(service.service, { title, author });
  const { status, body } = await mum.post(`/books/${id}/split`);
  return status === 200
    ? [body.volumes.map((volume: { title: string }) => volume.title), body.volume_count]
    : body.code;
};

test.each([
  [
    'real',
    'Frog and Toad Box Set (3 Books)',
    { volumes: same(FRIENDS, TOGETHER) },
    [[FRIENDS, TOGETHER], 3],
  ],
  [
    'translated',
    '青蛙和蟾蜍（全4册）',
    { volumes: [{ title: '好朋友', original: FRIENDS }] },
    [['好朋友'], 4],
  ],
  [
    'partly made up',
    'Frog Library',
    { volumes: [null, ...same('Frog and Toad at Sea', FRIENDS)] },
    [[FRIENDS], null],
  ],
  [
    'named twice, with the set',
    'Frog Set',
    { volumes: same(FRIENDS, 'frog & toad are friends', 'Frog and Toad Box Set') },
    [[FRIENDS], null],
  ],
  [
    'another author’s',
    'Toad Set',
    { author: 'Kenneth Grahame', volumes: same(FRIENDS) },
    [[], null],
  ],
  ['unknown', 'The 12 Books of Frog', { known: false, volumes: [] }, [[], 12]],
  ['no list', 'Toads', { volumes: 'three' }, 'ai_search_down'],
  ['titles alone', 'Three Toads', { volumes: [FRIENDS, TOGETHER] }, 'ai_search_down'],
])('the volumes that the model names are %s', async (_, title, answer, expected) => {
  // The row's answer is spread last, so it can replace the author or `known` as well as the
  // volumes.
  model.answers.volumes = { known: true, author: by, ...answer };
  expect(await split(title)).toEqual(expected);
});

test('of a set that is partly listed, Open Library is only asked for the other volumes', async () => {
  model.answers.volumes = { known: true, author: by, volumes: same(FRIENDS, TOGETHER, ALL_YEAR) };
  const { id } = insertBook(service.service, { title: 'Frog Box', author: by, kind: 'set' });
  const volumes = [FRIENDS, TOGETHER].map((title) => ({ title }));
  await mum.post(`/books/${id}/volumes/confirm`, { volumes });
  // Forgets the requests heard so far, so that the count below covers the second step alone.
  library.heard.length = 0;
  const { body } = await mum.post(`/books/${id}/split`);
  // The number 3 is the place in the model's full list. It is given before the two listed volumes
  // are taken out, so the remaining one doesn't become 1.
  expect(body.volumes).toEqual([{ title: ALL_YEAR, no: 3 }]);
  expect(library.heard.filter(({ path }) => path.startsWith('/search'))).toHaveLength(1);
});

test('without an answer of Open Library, the volumes aren’t said to be unknown', async () => {
  model.answers.volumes = { known: true, author: by, volumes: same(FRIENDS) };
  library.say = '{}';
  expect(await split('Frogs')).toBe('ai_search_down');
});
