import { type Href, router } from 'expo-router';

import { clearTimer } from './timer';

/** Ends the reading without logging it. Goes back if possible, otherwise to the book's page. */
export function closeSession(bookId: string): void {
  void clearTimer(bookId);
  if (router.canGoBack()) router.back();
  else router.replace(`/book/${bookId}` as Href);
}
