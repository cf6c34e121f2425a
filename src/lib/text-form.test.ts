import { PENDING_TITLE } from './book-title';
import { effectiveLanguage, effectiveTextForm, languageOfTitle, type TextBook } from './text-form';

test.each<[string, TextBook, string | null, string | null]>([
  [
    'words were added at home',
    { family_text_form: 'added_text', insight: { language_of_text: 'wordless' } },
    'added_text',
    'en',
  ],
  [
    'the family sees print in an edition with added words',
    {
      family_text_form: 'printed',
      text_form: 'added_text',
      insight: { language_of_text: 'wordless' },
    },
    'printed',
    'en',
  ],
  [
    'the family sees print, nobody knows the language',
    { family_text_form: 'printed', insight: { language_of_text: 'wordless' } },
    'printed',
    'wordless',
  ],
  ['only the insight speaks', { insight: { language_of_text: 'ja' } }, 'printed', 'ja'],
  [
    'the family names the language of a wordless book',
    { text_form: 'wordless', family_language: 'fr' },
    'wordless',
    'fr',
  ],
  ['an unknown language', { insight: { language_of_text: 'tlh' } }, null, null],
])('%s', (_, book, form, language) => {
  expect([effectiveTextForm(book), effectiveLanguage(book)]).toEqual([form, language]);
});

test.each([
  ['Goodnight Moon', '9780694003617', 'en'],
  ['Press Here', null, 'en'],
  ['好饿的毛毛虫', '9787533256739', 'zh'],
  ['Hao e de mao mao chong', '9787533255619', 'zh'],
  ['The Very Hungry Caterpillar', '9787533255619', 'en'],
  ['Dear Zoo', '9787533255619', 'en'],
  ['Bonsoir Lune', '9782211012345', null],
  ['ぐりとぐらの大そうじ', '9784834014662', null],
  [PENDING_TITLE, '9780694003617', null],
])('a book called %s with the number %s is in %s', (title, isbn, language) =>
  expect(languageOfTitle({ title, isbn })).toBe(language),
);
