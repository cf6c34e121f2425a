import { type Href, router } from 'expo-router';

/** Back to where the reading was begun, or to its book. */
export function closeSession(bookId: string): void {
  if (router.canGoBack()) router.back();
  else router.replace(`/book/${bookId}` as Href);
}
