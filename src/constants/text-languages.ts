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

/** What the text of a book can be in, in the order of choice lists and tie-breaks. */
export const TEXT_LANGUAGES = ['zh', 'en', 'bilingual', 'wordless', ...FOREIGN_LANGS] as const;
export type TextLanguage = (typeof TEXT_LANGUAGES)[number];
