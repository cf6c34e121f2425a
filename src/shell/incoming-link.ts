import { SITE_URL } from '@/constants/site';
import { isOwnFile } from '@/lib/own-file';
import { parseShareLink } from '@/lib/share-links';

const SITE = SITE_URL.replace(/^\w+:\/\/(?:www\.)?/i, '').replace(/[^\w-]/g, '\\$&');
const APP_PAGE = new RegExp(`^(?:https?://(?:www\\.)?${SITE})?/app(?:[/?]|$)`, 'i');

const isFile = (address: string) => /^(file|content):\/\//i.test(address);

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The values of a link's query. */
const valuesIn = (link: string) =>
  link
    .split(/[?&#]/)
    .slice(1)
    .map((piece) => decoded(piece.slice(piece.indexOf('=') + 1)));

/** The page that a link, or a file handed to the app, opens. */
export function redirectSystemPath({ path }: { path: string }): string {
  if ([path, ...valuesIn(path)].some((address) => isFile(address) && isOwnFile(address)))
    return '/import';
  if (isFile(path)) return `/import?file=${encodeURIComponent(path)}`;
  const book = parseShareLink(path);
  if (book) return `/open-book?isbn=${book.isbn}${book.volume ? `&v=${book.volume}` : ''}`;
  return APP_PAGE.test(path) ? '/' : path;
}
