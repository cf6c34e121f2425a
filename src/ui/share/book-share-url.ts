import { useEffect, useState } from 'react';

import { fetchShareSig } from '@/api/books';
import { bookShareUrl, shareTarget } from '@/lib/share-links';
import { useLatest } from '@/lib/use-latest';
import { type Book } from '@/store/books';

import { SHARE_URL } from './share-card';

/** The book's own page on the web site; the site itself where the service doesn't sign a link. */
export async function signedBookShareUrl(
  book: Book,
  set: Book | null,
  uiLang: string,
): Promise<string> {
  const target = shareTarget(book, set);
  const signed = target && (await fetchShareSig(book.id));
  const isSame = signed?.isbn === target?.isbn && (signed?.v ?? null) === target?.volume;
  return signed && isSame ? bookShareUrl(book, set, signed.s, uiLang) : SHARE_URL;
}

/** The link for the card: the web site's address until the signed link is there. */
export function useBookShareUrl(
  book: Book | null,
  set: Book | null,
  active: boolean,
  uiLang: string,
): string {
  const names = [book?.id, book?.isbn, book?.volume_no, set?.isbn, uiLang].join('|');
  const [link, setLink] = useState({ of: names, url: SHARE_URL });
  const latest = useLatest({ book, set, uiLang });
  useEffect(() => {
    const { book: of, set: inSet, uiLang: lang } = latest.current;
    if (!active || !of) return;
    let wanted = true;
    void signedBookShareUrl(of, inSet, lang).then((url) => wanted && setLink({ of: names, url }));
    return () => {
      wanted = false;
    };
  }, [active, names, latest]);
  return link.of === names ? link.url : SHARE_URL;
}
