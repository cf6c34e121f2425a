import { useEffect, useState } from 'react';

import { coverUri, thumbVariant } from '@/api/covers';
import { prefetchImages } from '@/platform/image-cache';

import { type ShelfEntry } from '../facts/fold';

const FIRST = 15;

/** Fetches the covers that the list begins with, each once. */
export function useCoverPrefetch(books: ShelfEntry[], width: number): void {
  const [fetched] = useState(() => new Set<string>());
  useEffect(() => {
    const variant = thumbVariant(width);
    const urls = books.slice(0, FIRST).flatMap((book) => {
      const url = coverUri(book.cover_url, variant);
      return url && !fetched.has(url) ? [url] : [];
    });
    if (urls.length === 0) return;
    for (const url of urls) fetched.add(url);
    // A cover that does not come now is asked for again when it is drawn.
    prefetchImages(urls).catch(() => {});
  }, [books, width, fetched]);
}
