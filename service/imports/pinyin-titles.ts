import { languageOfTitle } from '@/lib/book-language';
import { addTo } from '@/lib/groups';
import { lettersOf } from '@/lib/same-work';

import { type Book } from '../books/catalogue';
import { chineseEntries } from '../words/chinese/dictionary';
import { once } from '../words/data-files';

const CHINESE = /\p{Script=Han}/u;

/** How each Chinese sign can be pronounced, in pinyin without tones. */
const readings = once(() => {
  const bySign = new Map<string, string[]>();
  for (const { simplified, traditional, pinyin } of chineseEntries()) {
    if ([...simplified].length > 1) continue;
    const reading = pinyin.toLowerCase().replace(/[^a-z]/g, '');
    for (const sign of new Set([simplified, traditional])) addTo(bySign, sign, reading);
  }
  return bySign;
});

/**
 * Libraries abroad write Chinese titles in pinyin, such as "Wo ba ba". If the `listed` title begins
 * with the same words in Chinese signs, returns these, without what the list adds behind them.
 */
export function inChinese(listed: string, book: Pick<Book, 'title' | 'isbn'>): string | null {
  const isSpoken = !CHINESE.test(book.title) && languageOfTitle(book) !== 'en';
  if (!isSpoken || !CHINESE.test(listed)) return null;
  // Bookshops add "(Chinese Edition)".
  const [spoken] = book.title.normalize('NFD').replace(/\p{M}/gu, '').split(/[(=[]/);
  const letters = lettersOf(spoken);
  const signs = [...listed];
  // How many letters the signs so far stand for. Signs can be read in several ways, so there may be
  // several possible numbers.
  let ends = [0];
  for (const [at, sign] of signs.entries()) {
    if (!lettersOf(sign)) continue;
    const next = (readings().get(sign) ?? [lettersOf(sign)]).flatMap((reading) =>
      ends.filter((end) => letters.startsWith(reading, end)).map((end) => end + reading.length),
    );
    ends = [...new Set(next)];
    if (!ends.includes(letters.length)) continue;
    const rest = signs.slice(at + 1).join('');
    return lettersOf(rest) ? signs.slice(0, at + 1).join('') : listed;
  }
  return null;
}
