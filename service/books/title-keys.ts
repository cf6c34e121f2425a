import { normWork } from '@/lib/same-work';

/** Evens out what shops, libraries and parents write differently, such as "&" or a leading "The". */
const plain = (title: string) =>
  title
    .normalize('NFKC')
    .replace(/&/g, ' and ')
    .replace(/^\s*(?:the|an?)\s+(?=\S)/i, '');

/** A key that is the same however a title is written: it holds only letters and digits, in one case. */
export const titleKey = (title: string): string => normWork(plain(title));

/** "神奇校车：在人体中游览" begins with its series. */
const IN_SERIES = /^(.{2,}?)[:·–—](.+)$/;

export function inSeries(title: string): { series: string; part: string } | null {
  const [, series = '', part = ''] = IN_SERIES.exec(plain(title)) ?? [];
  return titleKey(series) && titleKey(part)
    ? { series: titleKey(series), part: titleKey(part) }
    : null;
}

export const keysOf = (title: string) => ({
  title_key: titleKey(title),
  part_key: inSeries(title)?.part ?? null,
});
