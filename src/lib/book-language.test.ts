/*
 * Pins the guess of a book's language with one pair of title and ISBN per case, among them Chinese
 * titles in Latin letters, English books printed abroad, and a title still pending, which gives
 * null whatever its ISBN.
 */
import { languageOfTitle } from './book-language';
import { PENDING_TITLE } from './book-title';

// “Dear Zoo” passes the check for consonants that pinyin lacks, but only “Zoo” reads as a syllable
// and two are needed, so it is English.
test.each([
  ['Goodnight Moon', '9780694003617', 'en'],
  ['Press Here', null, 'en'],
  ['好饿的毛毛虫', '9787533256739', 'zh'],
  ['Hao e de mao mao chong', '9787533255619', 'zh'],
  ['The Very Hungry Caterpillar', '9787533255619', 'en'],
  ['Dear Zoo', '9787533255619', 'en'],
  ['元氣の蔬菜', '9789573266945', 'zh'],
  ['罗尔德・达尔', null, 'zh'],
  ['Bonsoir Lune', '9782211012345', 'fr'],
  ['Où est Spot ?', null, null],
  ['Max et les Maximonstres', '9791035201234', 'fr'],
  ['Die kleine Raupe Nimmersatt', '9783836942409', 'de'],
  ['The Gruffalo', '9783407792303', 'en'],
  ['ぐりとぐらの大そうじ', '9784834014662', 'ja'],
  ['ぐりとぐら', null, 'ja'],
  ['桃太郎', '9784834000399', 'ja'],
  ['MOMO', '9784001141276', 'ja'],
  ['Donde viven los monstruos', '9788484648680', 'es'],
  ['Il piccolo bruco Maisazio', '9788804662815', 'it'],
  ['Rupsje Nooitgenoeg', '9789025727468', 'nl'],
  ['구름빵', '9788956634548', 'ko'],
  ['Мойдодыр', '9785170987658', 'ru'],
  ['Козак Чунь', '9786176790891', 'other'],
  ['Pippi Långstrump', '9789129688313', 'other'],
  [PENDING_TITLE, '9782211012345', null],
])('a book called %s with the number %s is in %s', (title, isbn, language) =>
  expect(languageOfTitle({ title, isbn })).toBe(language),
);
