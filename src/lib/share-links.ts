import { REGION } from '@/constants/edition';
import { SITE_URL } from '@/constants/site';

import { isUnidentified } from './book-title';
import { type BookInsight } from './insight';
import { wholeSummary } from './sentences';

/** The book that a link leads to. */
interface ShareTarget {
  isbn: string;
  volume: number | null;
}

interface LinkedBook {
  isbn: string | null;
  kind?: string | null;
  volume_no?: number | null;
}

const isIsbn13 = (text?: string | null): text is string => /^97[89]\d{10}$/.test(text ?? '');

/** A volume is shared by its set's ISBN and its own number. */
export function shareTarget(
  book: LinkedBook,
  parent: { isbn: string | null } | null,
): ShareTarget | null {
  const isVolume = book.kind === 'volume';
  const isbn = isVolume ? parent?.isbn : book.isbn;
  if (!isIsbn13(isbn)) return null;
  return { isbn, volume: (isVolume && book.volume_no) || null };
}

const EDITION_MARK = REGION === 'cn' ? '' : '&r=gl';

/** The signed link of a book, or the site alone where the book has none. */
export function bookShareUrl(
  book: LinkedBook,
  parent: { isbn: string | null } | null,
  signature: string | null,
  lang: string,
): string {
  const target = shareTarget(book, parent);
  if (!target || !/^[\w-]{8,64}$/.test(signature ?? '')) return SITE_URL;
  const volume = target.volume ? `&v=${target.volume}` : '';
  const english = lang === 'en' ? '&lang=en' : '';
  return `${SITE_URL}/b?b=${target.isbn}${volume}&s=${signature}${EDITION_MARK}${english}`;
}

export const childSetupUrl = (): string => `${SITE_URL}/?setup=child${EDITION_MARK}`;

export const canShareBook = (book: { title: string; audience?: string | null } | null): boolean =>
  !!book && !isUnidentified(book) && book.audience !== 'restricted';

const HOST = SITE_URL.replace(/^\w+:\/\/(?:www\.)?/i, '').replace(/[^\w-]/g, '\\$&');
const APP_LINK = new RegExp(
  `^(?:https?://(?:www\\.)?${HOST}(?:[/?]|$)|(?:quarlo|wrenfold)://|/)`,
  'i',
);

function queryOf(link: string): Map<string, string> {
  const found = new Map<string, string>();
  for (const piece of link.slice(link.indexOf('?') + 1).split(/[&#]/)) {
    const [name, value] = piece.split('=');
    if (!name || !value) continue;
    try {
      found.set(decodeURIComponent(name), decodeURIComponent(value));
    } catch {
      // A piece with a broken escape does not spoil the others.
    }
  }
  return found;
}

/** The book that a link or a QR code leads to; null if the text is no link of the app. */
export function parseShareLink(text: string): ShareTarget | null {
  const link = text.trim();
  if (!APP_LINK.test(link) || !link.includes('?')) return null;
  const query = queryOf(link);
  const isbn = query.get('b') ?? query.get('isbn');
  if (!isIsbn13(isbn)) return null;
  const volume = Number(query.get('v'));
  return { isbn, volume: Number.isInteger(volume) && volume > 0 ? volume : null };
}

export const shareSummary = (insight: BookInsight | null): string | null =>
  wholeSummary(insight?.summary);

/** The up to three abilities that a book clearly supports, strongest first. */
export const shareAbilities = (insight: BookInsight | null): string[] =>
  (insight?.abilities ?? [])
    .filter(({ score }) => score >= 2)
    .sort((a, b) => b.score - a.score)
    .slice(0, 3)
    .map(({ key }) => key);
