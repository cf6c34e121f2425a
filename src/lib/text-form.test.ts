/*
 * Checks how the family's word, the catalogue and the insight combine into a text form and a
 * language, where the family's word comes first.
 */
import { effectiveLanguage, effectiveTextForm, type TextBook } from './text-form';

// A 'wordless' insight becomes 'en' when either the family or the catalogue says `added_text`,
// even if the family's 'printed' decides the form. 'tlh' is no listed language, so it counts as no
// insight.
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
