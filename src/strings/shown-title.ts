import { isUnidentified } from '@/lib/book-title';

import { currentStrings, type UiStrings } from '.';

/**
 * The title that every book carries until it is identified is stored in one language. `Text` and
 * `common.bookTitle` translate it by themselves. Use this where a title is a part of another text.
 */
export const shownTitle = (
  book: { title: string },
  { badgePending }: Pick<UiStrings, 'badgePending'> = currentStrings(),
): string => (isUnidentified(book) ? badgePending : book.title);
