/*
 * Feeds made-up model answers to `readAnswer` and checks what is kept, mended or dropped. Most
 * cases go through `shown`, which passes the result on to `normalizeInsight`, so they expect
 * fields such as `listen_age` and not the stored form. Series, and answers that can't be used, are
 * checked on what `readAnswer` itself returns.
 */
import { localizedInsight, normalizeInsight } from '@/lib/insight';

import { readAnswer } from './read-answer';

const both = (zh: string, en: string) => ({ zh, en });
/**
 * One subject is enough for a book to count as written about. That decides between "thin" and
 * "sourced", and whether an empty list of notes means none or unknown.
 */
const NOTHING = { subjects: [], excerpts: [] };
const SOURCED = { subjects: ['Bears'], excerpts: [] };
const shown = (answer: object, said = SOURCED) =>
  normalizeInsight(readAnswer({ known: true, ...answer }, said)?.insight)!;

// Ages are sorted, so 6 to 3 becomes 3 to 6, and 99 is cut to 18. A range starting at 36 is
// dropped whole, as its lower end must be below 18.
test.each([
  ['ages', { read_aloud: { from: 6, to: 3 } }, { listen_age: { min: 3, max: 6 } }],
  ['no upper age', { read_aloud: { from: 4, to: 99 } }, { listen_age: { min: 4, max: 18 } }],
  ['ages as texts', { read_aloud: { from: '3', to: '6' } }, { listen_age: { min: 3, max: 6 } }],
  ['months', { read_aloud: { from: 36, to: 72 } }, { listen_age: null }],
  ['words for ages', { read_aloud: '3-6', read_alone: { from: '6' } }, { listen_age: null }],
  ['a language', { language: 'klingon' }, { language_of_text: null }],
  ['genres', { genres: ['thriller', 'animal', null, 'animal'] }, { genres: ['animal'] }],
  ['no list', { genres: 'animal', themes: 'bears', abilities: {} }, { themes: [], abilities: [] }],
  [
    'scores',
    {
      abilities: [
        { key: 'art', score: 9, ...both('画', 'art') },
        { key: 'magic', score: 2, ...both('魔', 'magic') },
        { key: 'social', score: '2', ...both('友', 'friends') },
      ],
    },
    { abilities: [{ key: 'social', score: 2, evidence: '友' }] },
  ],
  [
    'a theme as long as a page',
    { themes: [both('熊'.repeat(10_000), 'bears'), both('熊', 'bears')] },
    { themes: ['熊'] },
  ],
  ['signs that steer', { summary: both('熊\u202e来了\u0000', 'Bear') }, { summary: '熊来了' }],
])('takes each field by itself: %s', (_, answer, expected) => {
  // The good summary stands beside each broken field, to show that it survives. The last row
  // replaces it with its own.
  const insight = shown({ summary: both('小熊来了', 'A bear comes'), ...answer });
  expect(insight).toMatchObject(expected);
  expect(insight.summary).not.toBe('');
});

test('a summary without an end ends, and one language stands in for the other', () => {
  const long = shown({ summary: both('熊'.repeat(10_000), '') });
  expect(long.summary.length).toBeLessThan(1000);
  expect(localizedInsight(long, 'en').summary).toBe(long.summary);
});

test('notes keep their own texts in English when one of them is dropped', () => {
  // The first note goes because of its tag, so the second moves up and must bring its English text
  // along. An unknown `how` only becomes null.
  const notes = [
    { tag: 'boring', ...both('无聊', 'Dull') },
    { tag: 'scary', how: 'unknown', scope: 'recurring', ...both('有狼', 'A wolf') },
  ];
  expect(localizedInsight(shown({ notes }), 'en').content_notes).toEqual([
    { tag: 'scary', how: null, scope: 'recurring', where: null, evidence: 'A wolf', source: 'ai' },
  ]);
});

test('cards are for photographed pages alone, and those that don’t fit are left out', () => {
  const hint = both('指着门问：', 'Point at the door and ask:');
  // Only the first card fits: the second lacks English, the third has about 240 English characters
  // where hint and words together may have 150, and the last is no record.
  const cards = [
    { hint, words: both('「谁在里面？」', '“Who is in there?”') },
    { hint, words: both('谁在里面？', '') },
    { hint: both('门', 'A door. '.repeat(30)), words: both('谁？', 'Who?') },
    'Ask who is in there',
  ];
  const promptsOf = (hasPages: boolean) =>
    readAnswer({ known: true, cards }, SOURCED, hasPages)?.insight.page_prompts;
  const words = { ...both('谁在里面？', 'Who is in there?'), quote: true };
  expect(promptsOf(true)).toEqual([{ no: 1, parts: [hint, words] }]);
  expect(promptsOf(false)).toEqual([]);
});

// `known` is false here because a series counts even then. "No series" loses its last word and
// leaves "No", which means none, while "No, David!" only begins that way.
test.each([
  ['The Moss Tales series', '2', { name: 'Moss Tales', no: 2 }],
  ['《神奇校车系列》', 1.5, { name: '神奇校车', no: null }],
  ['No, David!', null, { name: 'No, David!', no: null }],
  ['No series', 1, null],
  ['N/A', 0, null],
  ['Not part of a series', null, null],
  ['不属于任何系列', null, null],
])('a series called “%s”, and the number %j', (name, number, series) =>
  expect(readAnswer({ known: false, series: { name, number } }, NOTHING)?.series).toEqual(series),
);

test.each([
  ['the model alone knows', true, NOTHING, null, 'thin'],
  ['others have written about', true, SOURCED, [], 'sourced'],
  ['nobody knows', false, SOURCED, null, 'none'],
])('of a book that %s', (_, known, said, content_notes, evidence_level) => {
  // Ages in the answer are ignored when the model doesn't know the book.
  const ages = known ? { min: 3, max: 6 } : null;
  expect(shown({ known, read_aloud: { from: 3, to: 6 }, notes: [] }, said)).toMatchObject({
    content_notes,
    evidence_level,
    listen_age: ages,
  });
});

test.each([null, {}, { known: 'yes' }])('%j is no answer', (answer) =>
  expect(readAnswer(answer, NOTHING)).toBeNull(),
);
