import { type Href, router } from 'expo-router';

import { clearTimer } from './timer';

/** Ends the reading without a log: back to where it was begun, or to its book. */
export function closeSession(bookId: string): void {
  void clearTimer(bookId);
  if (router.canGoBack()) router.back();
  else router.replace(`/book/${bookId}` as Href);
}
