/*
 * Pins down which cards a child is offered, how a card is taken in turn, and how its text is
 * joined from two languages. The decks are compared with fixed counts, so adding or removing a
 * card also means changing the table here. The last test covers the language in which a book is
 * quoted.
 */
import { PENDING_TITLE } from '@/lib/book-title';
import { type Book } from '@/store/books';

import { isChineseBook, quoteLanguage } from './load-session';
import {
  assembleTip,
  COREAD_TIPS,
  pickTip,
  QAR_PROMPTS,
  SOLO_DECK,
  SOLO_PROMPTS,
  tipDeckFor,
  tipsForLevel,
  WORDLESS_TIPS,
} from './tips';

test('a child’s age, the book and the reader choose the cards', () => {
  // A boundary month already belongs to the next level: 23 gives level 1 and 24 gives level 2,
  // while an unknown age gives level 3.
  const levels = [23, 24, 35, 36, 47, 48, 71, null].map((age) => tipDeckFor(age, false, true));
  expect(levels.map((deck) => deck.kind === 'blank' && deck.level)).toEqual([
    1, 2, 2, 3, 3, 4, 4, 3,
  ]);
  const solo = { kind: 'solo', items: SOLO_DECK };
  expect([tipDeckFor(72, false, true), tipDeckFor(20, false, true, 'solo')]).toEqual([solo, solo]);
  // A wordless book wins over both the age and the solo mode.
  expect(tipDeckFor(80, true, true, 'solo')).toEqual({ kind: 'wordless', items: WORDLESS_TIPS });
  expect(tipDeckFor(30, false, false)).toEqual({ kind: 'none' });
});

test('tips are taken in turn', () => {
  // Level 1 has seven cards, so -1 counts back to the last one and 7 starts again at the first.
  expect([pickTip(1, -1), pickTip(1, 7)]).toEqual([tipsForLevel(1)[6], tipsForLevel(1)[0]]);
  expect([pickTip(5, 0), tipsForLevel(5)]).toEqual([undefined, []]);
});

test.each([
  [COREAD_TIPS, 28, 70, 27],
  [SOLO_PROMPTS, 8, 15, 6],
  [QAR_PROMPTS, 8, 19, 8],
  [WORDLESS_TIPS, 6, 10, 4],
])('every deck is whole, and no card comes twice', (tips, count, parts, quoted) => {
  const all = tips.flatMap((tip) => tip.parts);
  expect([tips.length, all.length, all.filter((part) => part.quote).length]).toEqual([
    count,
    parts,
    quoted,
  ]);
  expect(all.every(({ zh, en }) => zh && en)).toBe(true);
  expect(new Set(tips.map((tip) => assembleTip(tip.parts, 'zh', 'zh'))).size).toBe(count);
});

test('what to do is in the app’s language, what to say in the book’s', () => {
  const parts = [
    { zh: '指着问：', en: 'Point and ask:' },
    { zh: '这是谁？', en: 'Who is this?', quote: true as const },
    { zh: '再等等。', en: ', and wait.' },
    { zh: '好' },
  ];
  // No space goes before a part that begins with a comma, and a part without `en` falls back to
  // `zh`.
  expect(assembleTip(parts, 'en', 'zh')).toBe('Point and ask: "这是谁？", and wait. 好');
  expect(assembleTip(parts, 'zh', 'en')).toBe('指着问：「Who is this?」再等等。好');
});

test.each([
  ['Moon Walk', null, 'zh', 'en'],
  ['月亮散步', null, 'en', 'zh'],
  ['桃太郎', '9784834000399', 'en', 'en'],
  [PENDING_TITLE, null, 'en', 'en'],
  [PENDING_TITLE, null, 'zh', 'zh'],
] as const)(
  '“%s” (%s) is quoted to a family that reads %s in %s',
  (title, isbn, uiLang, language) => {
    // A pending title says nothing about the book's language, so the reader's own is expected.
    const book = { title, isbn } as Book;
    expect(quoteLanguage(book, 'auto', uiLang)).toBe(language);
    expect(isChineseBook(book, uiLang)).toBe(language === 'zh');
  },
);
