/*
 * Pins what becomes of raw insights, from unreadable input through odd fields to the language that
 * they are shown in. `normalizeInsight` builds the insight, and the last test lays a translation
 * over it.
 */
import { localizedInsight, normalizeInsight, parseInsight, resolveContentLang } from './insight';

test('an insight that says nothing is empty, not broken', () => {
  expect([normalizeInsight('x'), normalizeInsight(3), parseInsight('{"summary":')]).toEqual([
    null,
    null,
    null,
  ]);
  // `genres` and `content_notes` are null where no list was sent; the other lists become empty.
  expect(normalizeInsight({})).toMatchObject({
    summary: '',
    acclaim: 0,
    themes: [],
    abilities: [],
    listen_age: null,
    genres: null,
    content_notes: null,
    translations: {},
  });
});

test('odd and older forms of an insight are read', () => {
  const insight = normalizeInsight({
    listen_age: { min: 6, max: 3 },
    min_age: 5,
    max_age: 4,
    themes: '友谊； 勇气;\n成长；',
    genres: ['poetry', 'Poetry', 'language'],
    abilities: [null, { key: 3 }, { key: 'art', score: 9 }],
    page_prompts: [
      { no: 2, parts: [{ zh: ' ' }, { zh: ' 看这里', en: '', quote: 1 }] },
      { no: 3, parts: [{ en: 'look' }] },
      { no: '4', parts: [{ zh: '好' }] },
    ],
    content_notes: [
      { tag: 'scary', how: 'recurring', evidence: '有怪兽', source: 'rumour', where: ' ' },
      { tag: 'scary', evidence: '  ' },
      { tag: 'boring', evidence: '很长' },
    ],
  });
  // Prompt 2 keeps the one part with Chinese text, without its empty `en`; prompt 3 has no Chinese
  // text and prompt “4” no numeric `no`, so both go.
  expect(insight).toMatchObject({
    listen_age: { min: 5, max: 4 },
    themes: ['友谊', '勇气', '成长'],
    genres: ['poetry'],
    abilities: [{ key: 'art', score: 9 }],
    page_prompts: [{ no: 2, parts: [{ zh: ' 看这里', quote: true }] }],
  });
  expect(insight?.content_notes).toEqual([
    {
      tag: 'scary',
      how: null,
      scope: 'recurring',
      where: null,
      evidence: '有怪兽',
      source: 'review',
    },
  ]);
});

test('translated texts lie over the insight only where they fit', () => {
  const insight = normalizeInsight({
    summary: '小熊',
    themes: ['友谊'],
    language_of_text: 'en',
    abilities: [
      { key: 'art', score: 2, evidence: '画' },
      { key: 'social', score: 1, evidence: '朋友' },
    ],
    content_notes: [{ tag: 'scary', evidence: '黑', where: '第三页' }],
    translations: {
      en: {
        summary: 'Little bear',
        abilities: [{ evidence: 'pictures' }],
        content_notes: [{ where: 'page 3', evidence: '' }],
      },
    },
  })!;
  // One translated ability can't be matched with two, so both keep their Chinese evidence. The
  // note lists are equally long, but the empty evidence gives way to “黑”.
  expect(localizedInsight(insight, 'en')).toMatchObject({
    summary: 'Little bear',
    themes: ['友谊'],
    abilities: [{ evidence: '画' }, { evidence: '朋友' }],
    content_notes: [{ where: 'page 3', evidence: '黑' }],
  });
  expect(localizedInsight(insight, 'fr')).toBe(insight);
  // `auto` follows the English book as long as an English translation exists; without one, Chinese
  // remains.
  expect(resolveContentLang(insight, 'auto', 'zh')).toBe('en');
  expect(resolveContentLang({ ...insight, translations: {} }, 'auto', 'zh')).toBe('zh');
});
