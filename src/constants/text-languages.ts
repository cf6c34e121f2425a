export const FOREIGN_LANGS = [
  'es',
  'fr',
  'de',
  'it',
  'pt',
  'nl',
  'ja',
  'ko',
  'ru',
  'other',
] as const;

/** The languages of a book's text, as lists offer them. Of two equally frequent ones, the first wins. */
export const TEXT_LANGUAGES = ['zh', 'en', 'bilingual', 'wordless', ...FOREIGN_LANGS] as const;
export type TextLanguage = (typeof TEXT_LANGUAGES)[number];
