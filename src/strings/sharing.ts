/*
 * Words the sharing of a week's reading or of one book, and the opening of a book from a link, in
 * Chinese and English. Each Chinese object sets the pattern, and its English partner is typed with
 * `Texts` of it, so a missing key or an argument of another type won't compile. Fixed wording is a
 * plain string, while wording with a count, title or date is a function that depends on its
 * arguments alone. The two week-range helpers are plugged into the week objects as `range`, so a
 * caller can use either language in the same way.
 */
import { MONTHS, qtitle } from './format';
import type { Texts } from './texts';

/** The start's and the end's year, given when the range needs them to be clear. */
type Years = readonly [number, number];

/**
 * Months count from 1. The function doesn't work out whether years are needed: the caller decides
 * this by giving `years` or leaving it out.
 */
const weekRangeZh = (
  startMonth: number,
  startDay: number,
  endMonth: number,
  endDay: number,
  years?: Years | null,
) => {
  // This comes before the month comparison, so a range with years names both dates in full. With
  // 12, 30, 1, 5 and [2024, 2025] it gives "2024年12月30日 — 2025年1月5日".
  if (years) {
    return `${years[0]}年${startMonth}月${startDay}日 — ${years[1]}年${endMonth}月${endDay}日`;
  }
  // A shared month is said once: 3, 3, 3, 9 ends in "9 日", while 3, 30, 4, 5 ends in "4 月 5 日".
  const end = startMonth === endMonth ? `${endDay} 日` : `${endMonth} 月 ${endDay} 日`;
  return `${startMonth} 月 ${startDay} 日 — ${end}`;
};

/**
 * Typed by the Chinese helper, so both take the same five arguments. `MONTHS` is indexed from zero
 * and months count from 1, hence the subtraction: month 1 reads entry 0.
 */
const weekRangeEn: typeof weekRangeZh = (startMonth, startDay, endMonth, endDay, years) => {
  const start = `${MONTHS[startMonth - 1]} ${startDay}`;
  const end = `${MONTHS[endMonth - 1]} ${endDay}`;
  if (years) return `${start}, ${years[0]} – ${end}, ${years[1]}`;
  // Within one month only the day follows the dash, so days 3 and 9 end in "– 9". Across two
  // months the end keeps its month name.
  return `${start} – ${startMonth === endMonth ? endDay : end}`;
};

export const weekShareZh = {
  thisWeek: '本周',
  lastWeek: '上周',
  kickerThis: '这周读过',
  kickerLast: '上周读过',
  // The Chinese wording is the same for any count. The parameter stays because `Texts` takes the
  // English signature from here, and English needs the count to choose between "book" and "books".
  unitBooks: (_count: number) => '本书',
  moreBooks: (count: number) => `还有 ${count} 本`,
  range: weekRangeZh,
  statDays: '天读了书',
  statReads: '次阅读',
  statMinutes: '分钟',
  showName: '显示孩子名字',
  showNameSelf: '显示我的名字',
  showCovers: '显示书封',
  showCoversSub: '会露出具体书名',
  showBookTitle: '显示书名',
  showAge: '显示年龄',
  share: '分享或存图',
  scrollHint: '向下滑动预览',
};

export const weekShareEn: Texts<typeof weekShareZh> = {
  thisWeek: 'This week',
  lastWeek: 'Last week',
  kickerThis: 'Read this week',
  kickerLast: 'Read last week',
  // Only exactly 1 is singular, so 0 gives "books".
  unitBooks: (count) => (count === 1 ? 'book' : 'books'),
  moreBooks: (count) => `${count} more`,
  range: weekRangeEn,
  statDays: 'days read',
  statReads: 'reads',
  statMinutes: 'minutes',
  showName: "Show child's name",
  showNameSelf: 'Show my name',
  showCovers: 'Show covers',
  showCoversSub: 'book titles will show',
  showBookTitle: 'Show book title',
  showAge: 'Show age',
  share: 'Save or share',
  scrollHint: 'Scroll to preview',
};

export const bookShareZh = {
  title: '分享这本书',
  kicker: '推荐一本好书',
  ourFamily: '我家',
  readTimes: (count: number) => `读了 ${count} 遍`,
  withFamily: '带上我家的阅读',
  // The title goes through `qtitle` here, while the English text puts it in bare, followed by ",
  // Vol. 3" for volume 3.
  volumeOf: (title: string, volume: number) => `${qtitle(title)}第 ${volume} 册`,
  volumeFrom: (title: string) => `出自${qtitle(title)}`,
  setCount: (count: number) => `全 ${count} 册`,
  aiMark: 'AI 生成',
  scanHint: '扫码看这本书',
  builds: '培养',
  themes: '主题',
};

export const bookShareEn: Texts<typeof bookShareZh> = {
  title: 'Share this book',
  kicker: 'A book worth reading',
  ourFamily: 'Our family',
  // 1 gives "read it once" and 3 gives "read it 3 times".
  readTimes: (count) => (count === 1 ? 'read it once' : `read it ${count} times`),
  withFamily: 'Include our reading',
  volumeOf: (title, volume) => `${title}, Vol. ${volume}`,
  volumeFrom: (title) => `From ${title}`,
  setCount: (count) => `${count}-book set`,
  aiMark: 'AI-generated',
  scanHint: 'Scan to see this book',
  builds: 'Builds',
  themes: 'Themes',
};

export const openBookZh = {
  loading: '正在打开这本书…',
  failedTitle: '没能打开这本书',
  notFound: '书目库里没有找到这本书。',
  badLink: '这个链接不完整。',
  retry: '再试一次',
};

export const openBookEn: Texts<typeof openBookZh> = {
  loading: 'Opening this book…',
  failedTitle: 'Couldn’t open this book',
  notFound: 'This book isn’t in our catalogue.',
  badLink: 'This link is incomplete.',
  retry: 'Try again',
};
