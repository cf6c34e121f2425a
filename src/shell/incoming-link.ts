import { SITE_URL } from '@/constants/site';
import { inviteCodeIn } from '@/family/switch/invite-code';
import { isOwnFile } from '@/lib/own-file';
import { parseShareLink } from '@/lib/share-links';
import { isTabRoute } from '@/ui/navigation';

const SITE = SITE_URL.replace(/^\w+:\/\/(?:www\.)?/i, '').replace(/[^\w-]/g, '\\$&');
const APP_PAGE = new RegExp(`^(?:https?://(?:www\\.)?${SITE})?/app(?:[/?]|$)`, 'i');
const OWN = new RegExp(`^(?:(?:quarlo|wrenfold):|https?://(?:www\\.)?${SITE}(?=[/?]|$))/*`, 'i');

/** The route in a link of the site, or of one of the app's own schemes. */
export const routeIn = (link: string): string => link.replace(OWN, '/');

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
  // The router decodes the parameters of a page twice, so the address is encoded twice. Otherwise
  // the phone wouldn't find a file with a percent sign in its address.
  if (isFile(path)) return `/import?file=${encodeURIComponent(path.replaceAll('%', '%25'))}`;
  const book = parseShareLink(path);
  if (book) return `/open-book?isbn=${book.isbn}${book.volume ? `&v=${book.volume}` : ''}`;
  return APP_PAGE.test(path) ? '/' : path;
}

/**
 * Some links of the site have the same path as the shelf, and only their query says that they mean a
 * book, an invitation or a child's device. Returns the route of that page, or null for any other
 * address.
 */
export function siteRoute(address: string): string | null {
  if (!isTabRoute(address)) return null;
  const code = inviteCodeIn(address);
  if (code) return `/family?code=${code}`;
  // Chat programs take the full stop after a link for a part of it.
  if (/[?&]setup=child\b/.test(address)) return '/child-setup';
  const route = redirectSystemPath({ path: address });
  return isTabRoute(route) ? null : route;
}
