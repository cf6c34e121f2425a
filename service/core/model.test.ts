/*
 * Runs `languageModel` against a model server that is started anew for each test and told through
 * `answers` and `fault` how to reply. A new model asks about colours by itself, so tests that
 * depend on `sees` or on the order of questions await `tried` first.
 */
import { testModel } from '../test-model';
import { languageModel } from './model';

let server: Awaited<ReturnType<typeof testModel>>;
const closing = new AbortController();
beforeEach(async () => void (server = await testModel()));
afterEach(() => server.close());
afterAll(() => closing.abort());

const start = () => languageModel(server.setting, closing.signal);
const about = (text: string) => ({ name: 'book', text, schema: {} });

test('who waits comes first, one question at a time', async () => {
  const model = start();
  await model.tried;
  // `first` finds the queue empty and is sent at once, though nobody waits for it. The other three
  // queue up behind it and are ranked: photo, asked, nobody.
  await Promise.all([
    model.ask(about('first'), 'nobody'),
    model.ask(about('list'), 'nobody'),
    model.ask(about('book'), 'asked'),
    model.ask({ ...about('page'), photos: [Buffer.from('jpeg')] }, 'photo'),
  ]);
  expect(server.heard.map(({ text }) => text.split('\n')[0])).toEqual([
    'first',
    'page',
    'book',
    'list',
  ]);
  expect(server.most).toBe(1);
  expect(server.heard[1]).toMatchObject({ photos: 1, key: 'Bearer secret' });
});

test.each([
  [null, { known: true }],
  ['aloud', { known: true }],
  ['parts', { known: true }],
  ['plain', { known: true }],
  ['prose', null],
  ['cut', null],
] as const)('an answer that comes as %s', async (fault, expected) => {
  server.answers.book = { known: true };
  server.fault = fault;
  expect(await start().ask(about('a book'), 'asked')).toEqual(expected);
});

test.each([
  ['sees', { colour: 'Red.' }, null, 'sees pictures', true],
  ['guesses', { colour: 'blue' }, null, 'sees no pictures', false],
  ['chats', {}, 'prose', 'not as it is asked', false],
  ['is away', {}, 'away', `doesn't answer: its server answers 503`, true],
] as const)('the start tells of a model that %s', async (_, colour, fault, line, sees) => {
  server.answers.colour = colour;
  server.fault = fault;
  const model = start();
  expect(await model.tried).toContain(line);
  expect(model.sees).toBe(sees);
  // An error says nothing about sight, so `sees` stays true.
  if (fault === 'away') await expect(model.ask(about('a book'), 'asked')).rejects.toThrow('503');
});

test('a model that was still loading is found to see later', async () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask', 'performance'] });
  // The start uses up all three: the first look fails, snow is white, the second look fails. So
  // `sees` becomes false and a new try is set for 60 seconds later, when each look gets red.
  const answers = [null, { colour: 'white' }, null];
  server.answers.colour = () => (answers.length > 0 ? answers.shift()! : { colour: 'red' });
  const model = start();
  expect(await model.tried).toContain('sees no pictures');
  jest.advanceTimersByTime(60_000);
  while (!model.sees) await new Promise((resolve) => setImmediate(resolve));
  jest.useRealTimers();
});

// A missing scheme and a broken host make `URL` throw. A missing model name and a line break in
// the decoded key are caught by the checks after it.
test.each([
  'models.example/?model=x',
  'https://:secret@models.example/v1',
  'https://:secret@[/',
  'https://:secret%0A@models.example/v1?model=x',
])('a setting that can’t be read keeps its secret: %s', (setting) => {
  const read = () => languageModel(setting, closing.signal);
  expect(read).toThrow('It looks like this');
  expect(read).not.toThrow('secret');
});
