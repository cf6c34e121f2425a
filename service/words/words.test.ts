/*
 * Checks word lookup, the vocabulary that families share for a book, and the reading of
 * photographed pages, mostly through requests to a running service. Two users sign in once before
 * the tests and stand for two families, and what they store stays from test to test. Two tests put
 * a language model into that shared service and set it back to null at the end, so that it doesn't
 * reach the tests after them. The test on corrected books starts a service of its own.
 */
import { randomUUID } from 'node:crypto';

import sharp from 'sharp';

import { insertBook } from '../books/catalogue';
import { idOf } from '../catalogue/books';
import { languageModel } from '../core/model';
import { type Person, testService } from '../test-client';
import { testModel } from '../test-model';
import { readPage } from './page-text';

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
let neighbour: Person;
beforeAll(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  neighbour = await service.signIn('13800000002');
});
afterAll(() => service.close());

/**
 * Asks as `mum`, with Chinese as the language of the app. Without a sentence nothing can choose
 * among the senses, so `pick` comes back null.
 */
const lookUp = async (word: string, sentence: string | null = null) =>
  (await mum.post('/vocab/lookup', { word, sentence, ui: 'zh' })).body;

test('a word is explained in both languages, and its sentence picks the meaning', async () => {
  expect(await lookUp('Apples')).toMatchObject({
    word: 'Apples',
    lang: 'en',
    source: 'dict',
    pick: null,
    senses: [{ pos: 'n', zh: '苹果' }],
  });
  // `pick` is an index into `senses`. The fitting sense isn't moved to the front: the first is
  // still 看见, to see, while the sentence about wood points to 锯子, the tool.
  const saw = await lookUp('saw', 'He cut the wood with a saw');
  expect([saw.senses[0].zh, saw.senses[saw.pick].zh]).toEqual(['看见', '锯子']);
  expect(await lookUp('蝴蝶')).toMatchObject({
    lang: 'zh',
    phonetic: 'hú dié',
    senses: [{ en: 'butterfly' }],
  });
  const idiom = await lookUp('画蛇添足');
  expect(idiom.senses.map(({ pos }: { pos: string }) => pos).slice(0, 2)).toEqual(['lit', 'fig']);
  // Plain objects inherit `__proto__`, so a lookup by key in one would find something there. It
  // has to come back as empty as a word that doesn't exist.
  for (const word of ['qwrtz', '__proto__']) expect((await lookUp(word)).senses).toEqual([]);
});

test('families offer each other words of a book, but no names and nothing refused', async () => {
  const book = `/books/${idOf('pip-puddle')}/vocab`;
  const offered = async () =>
    (await mum.get(`${book}/shared`)).body.words.map(({ word }: { word: string }) => word);
  const mark = (id: string, word: string) => ({ id, book_id: idOf('pip-puddle'), word });
  await neighbour.sync({
    family_vocab: ['Splash', 'Xiaomingming', 'wobble', 'cocaine'].map((word, at) =>
      mark(String(at), word),
    ),
  });
  // Marked as `Splash`, the word is offered as `splash`. `arrayContaining` accepts other words
  // beside these two, in whatever order.
  expect(await offered()).toEqual(expect.arrayContaining(['splash', 'wobble']));
  for (const word of ['xiaomingming', 'cocaine']) expect(await offered()).not.toContain(word);

  // Hidden with its capital, the word must still vanish from the offers, where it stands in lower
  // case.
  await mum.post(`${book}/hide`, { word: 'Splash' });
  expect(await offered()).not.toContain('splash');
  // `wobble` was offered to `mum`, but the neighbour marked it, and a family isn't offered its own
  // words.
  const { body } = await neighbour.get(`${book}/shared`);
  expect(body.words.map(({ word }: { word: string }) => word)).not.toContain('wobble');
});

test('of a book that families have corrected, they see what each had marked before, and no more', async () => {
  // On a service of its own, the phone numbers used above sign in as families without marks or
  // corrections.
  const running = await testService();
  const { id } = insertBook(running.service, { title: 'Owls', meta_source: 'openlibrary' });
  const book = `/books/${id}`;
  const [one, other, third] = [
    await running.signIn('13800000001'),
    await running.signIn('13800000002'),
    await running.signIn('13800000003'),
  ];
  const offered = async (who: Person) =>
    (await who.get(`${book}/vocab/shared`)).body.words.map(({ word }: { word: string }) => word);
  const mark = (who: Person, ...words: string[]) =>
    who.sync({ family_vocab: words.map((word) => ({ id: randomUUID(), book_id: id, word })) });
  for (const who of [one, other, third]) await who.post(`${book}/shelf`);
  await mark(one, 'feather');
  await mark(other, 'lantern', 'wobble');
  await one.post(`${book}/vocab/hide`, { word: 'wobble' });

  // The order matters here: both families correct the title before `secret` is marked, so the
  // marks above stay shared and the later one doesn't.
  for (const who of [one, other]) {
    await who.post(`${book}/proposals`, { values: { title: 'Our owls' } });
  }
  await mark(other, 'secret');
  // `one` misses `feather`, its own word, and `wobble`, which it has hidden. `third` has corrected
  // and hidden nothing, yet it doesn't get `secret` either.
  expect(await offered(one)).toEqual(['lantern']);
  expect(await offered(other)).toEqual(['feather']);
  expect(await offered(third)).toEqual(['feather', 'lantern', 'wobble']);
  await running.close();
});

/**
 * Renders known text as a JPEG, so that tests can compare what is read word for word. The two
 * sentences stand well apart, to be read as two lines.
 */
const drawPage = () => {
  const page = `<svg width="900" height="400"><rect width="900" height="400" fill="#fdf6e3"/>
    <g font-family="sans-serif" font-size="40"><text x="40" y="120">The lantern shone in the dark.</text>
    <text x="40" y="260">Nobody could sleep.</text></g></svg>`;
  return sharp(Buffer.from(page)).jpeg().toBuffer();
};

test('a photographed page is read, and only its family sees it', async () => {
  const asked = { image_base64: (await drawPage()).toString('base64'), word: 'Lantern' };
  const { body } = await mum.post(`/books/${idOf('thunder')}/vocab/page-photo`, asked);
  expect(body.sentence).toBe('The lantern shone in the dark.');
  expect(body.lines).toHaveLength(2);
  const seen = await Promise.all([mum, neighbour].map((who) => who.get(body.photo_url)));
  // The neighbour gets 404, the usual answer for something that doesn't exist, instead of being
  // told that the photo is another family's.
  expect(seen.map(({ status }) => status)).toEqual([200, 404]);
});

test('the lines of a page are translated, each by itself, and its photo goes to nobody', async () => {
  const model = await testModel();
  service.service.model = languageModel(model.setting, service.service.closing);
  await service.service.model.tried;
  // The answer has a translation for `s1` alone, so the first line must end with null instead of
  // its neighbour's text.
  model.answers.translations = () => ({ s1: '谁也睡不着。' });
  const read = async (ui: string) => {
    const asked = { image_base64: (await drawPage()).toString('base64'), word: 'sleep', ui };
    return (await mum.post(`/books/${idOf('thunder')}/vocab/page-photo`, asked)).body;
  };
  expect(await read('zh')).toMatchObject({
    sentence: 'Nobody could sleep.',
    sentence_trans: '谁也睡不着。',
    lines: [{ trans: null }, { trans: '谁也睡不着。' }],
  });
  expect(model.heard).toMatchObject([{ photos: 0, told: { s1: 'Nobody could sleep.' } }]);
  // When the model fails, the page still comes back with both lines, merely untranslated.
  model.fault = 'away';
  expect((await read('zh')).lines).toMatchObject([{ trans: null }, { trans: null }]);
  // For somebody who reads English, there is nothing to translate on this page.
  expect((await read('en')).lines).toHaveLength(2);
  // The first reading and the failed one make two requests; the one with `ui` as `en` adds none.
  expect(model.heard).toHaveLength(2);
  service.service.model = null;
  await model.close();
});

test('what no dictionary says in the language of the app is explained by the model', async () => {
  // One of these three senses may survive. The first has its languages swapped, with English under
  // `zh` and Chinese under `en`, and the third is not for children.
  const model = await testModel({
    meaning: ({ word }) => ({
      isWord: word !== 'qwrtz',
      senses: [
        { zh: 'a kind of fly', en: '一种虫子' },
        { zh: '翅膀很漂亮的小虫子', en: 'an insect with big colourful wings' },
        { zh: '妓女', en: 'a prostitute' },
      ],
    }),
  });
  service.service.model = languageModel(model.setting, service.service.closing);
  const senses = [{ zh: '翅膀很漂亮的小虫子', en: 'an insect with big colourful wings' }];
  for (const [word, sentence] of [
    ['蝴蝶', '一只蝴蝶飞来了。'],
    ['papillon', null],
    ['maman', 'Bonne nuit, maman.'],
  ] as const) {
    // `pick` counts in the filtered list: the sense that is left stood at index 1 in the model's
    // answer and is now at 0.
    const pick = sentence ? 0 : null;
    expect(await lookUp(word, sentence)).toMatchObject({ word, source: 'ai', pick, senses });
  }
  // `isWord` is false for this one, so the senses that the model sends along are dropped.
  expect(await lookUp('qwrtz')).toMatchObject({ source: 'dict', senses: [] });
  // "Hu" is on its way to 蝴蝶, and the dictionaries know what apples are.
  for (const word of ['hu', 'apple']) expect((await lookUp(word)).source).toBe('dict');
  // The list is exact, so it also proves that `hu` and `apple` never reached the model.
  expect(model.heard.map(({ told }) => told.word)).toEqual(['蝴蝶', 'papillon', 'maman', 'qwrtz']);

  model.fault = 'away';
  expect(await lookUp('青蛙')).toMatchObject({ source: 'dict', senses: [{ en: 'frog' }] });
  service.service.model = null;
  await model.close();
});

test('a page too narrow for any letter, or with far too many, stops no other', async () => {
  const create = { width: 60_000, height: 3, channels: 3, background: '#fff' } as const;
  const image_base64 = (await sharp({ create }).jpeg().toBuffer()).toString('base64');
  const { body } = await mum.post(`/books/${idOf('thunder')}/vocab/page-photo`, { image_base64 });
  expect(body.lines).toEqual([]);
  const page = await drawPage();
  // With 1 as the third argument, the page gives no lines. The next call reads the same page
  // without it and gets both, so giving up on one leaves the reader working.
  expect(await readPage('home', page, 1)).toEqual([]);
  expect(await readPage('home', page)).toHaveLength(2);
});

test('who sends many pages holds up nobody else for longer than one of them takes', async () => {
  const page = await drawPage();
  const read: string[] = [];
  // `map` doesn't wait between the calls, so the three pages from `home` are already asked for
  // when `next door` comes.
  const sent = ['home', 'home', 'home', 'next door'].map(async (household) => {
    await readPage(household, page);
    read.push(household);
  });
  await Promise.all(sent);
  // `next door` waits for the page already begun, not for all three. In plain order of arrival it
  // would have been last.
  expect(read).toEqual(['home', 'next door', 'home', 'home']);
});
