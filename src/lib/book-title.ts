/** The title that a book carries until it is identified. */
export const PENDING_TITLE = '待识别';

export const isUnidentified = (book: { title: string }): boolean => book.title === PENDING_TITLE;

/**
 * The `meta_source` of a book that was only found by its title. The family may have another edition
 * at home, with another ISBN.
 */
export const ANY_EDITION = 'openlibrary-search';

export const isAnyEdition = (book: { meta_source?: string | null }): boolean =>
  book.meta_source === ANY_EDITION;

/** Whether the book has its title from the family, since no catalogue knows it. */
export const isNamedAtHome = (book: { title: string; meta_source: string | null }): boolean =>
  !isUnidentified(book) && [null, 'manual', 'pending'].includes(book.meta_source);

/** A volume that has no title of its own yet, only its number in the set. */
export const isPlaceholderVolume = (book: {
  kind?: string | null;
  meta_source?: string | null;
}): boolean => book.kind === 'volume' && book.meta_source === 'volume_pending';

// "3册" counts volumes, "第3册" is one of them, "3本书" is a story about three books.
const VOLUMES = '(?:册|冊|本(?!书))';
const COUNTED = '(?:^|[^第\\d\\s]\\s*)';

const SIZES = [
  /[全共]\s*(\d{1,2})\s*[册冊卷本辑]/,
  new RegExp(`${COUNTED}(\\d{1,2})\\s*${VOLUMES}`),
];

/** How many volumes a title speaks of, if it is more than one. */
export function setSizeFromTitle(title?: string | null): number | null {
  if (!title) return null;
  if (title.includes('上中下')) return 3;
  if (title.includes('上下册')) return 2;
  const match = SIZES[0]!.exec(title) ?? SIZES[1]!.exec(title);
  const size = Number(match?.[1] ?? 0);
  return size >= 2 ? size : null;
}

const SET_TITLES = [
  /全\s*\d+\s*[册冊卷本辑]/,
  /共\s*\d+\s*[册冊卷本]/,
  new RegExp(`${COUNTED}\\d+\\s*${VOLUMES}`),
  /套装|盒装|礼盒|上下册|上中下/,
  /box(?:ed)?\s*set/i,
  /\b\d+[-\s]?books\b(?![-\s]in[-\s](?:one|1)\b)/i,
  /\b\d+-book\b/i,
  /\bbooks?\s+set\b/i,
  /\bcollection\b/i,
  /\bcomplete\s+set\b/i,
];

export const looksLikeSetTitle = (title?: string | null): boolean =>
  !!title && SET_TITLES.some((pattern) => pattern.test(title));
