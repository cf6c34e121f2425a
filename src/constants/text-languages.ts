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

/**
 * How the ISBNs of countries begin, by the language that nearly all books there are in. Countries
 * with books in several languages are left out.
 */
export const ISBN_BEGINNINGS: Partial<Record<TextLanguage, string>> = {
  zh: '9787 978626 978957 978962 978986 978988',
  en: '9780 9781 9798',
  es: '97884 97913 978607 978612 978631 978950 978956 978958 978968 978970 978980 978987',
  fr: '9782 97910',
  de: '9783',
  it: '97888 97912',
  pt: '97865 97885 978972 978989',
  nl: '97890 97894',
  ja: '9784',
  ko: '97889 97911',
  ru: '9785',
  other:
    '97880 97882 97883 97886 97887 97891 978605 978606 978615 978617 978618 978619 978625 978630 ' +
    '978951 978952 978953 978954 978960 978961 978963 978966 978973 978975',
};
