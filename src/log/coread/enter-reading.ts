import { router } from 'expo-router';

import { bookIdNow } from '@/sync';
import { readStack, type StackRoute } from '@/ui/stack';

const idOf = ({ params }: StackRoute) => bookIdNow((params as { id?: string } | undefined)?.id);

/**
 * Opens the reading mode, or goes back to this book's reading if it is still open below. Otherwise
 * the same reading could be logged twice.
 */
export function enterReading(bookId: string, shelve: string | null = null): void {
  const routes = readStack()?.routes ?? [];
  const open = routes.findLastIndex(
    (route) => route.name === 'coread/[id]' && idOf(route) === bookIdNow(bookId),
  );
  if (open >= 0) router.dismiss(routes.length - 1 - open);
  else router.push({ pathname: '/coread/[id]', params: { id: bookId, ...(shelve && { shelve }) } });
}
