/*
 * Joins a book's age range and page count into one line. The age for reading alone goes before the
 * listening age; unknown parts are dropped.
 */
import { type Book } from '@/store/books';
import { type UiStrings } from '@/strings';

/** Whom the book suits, and how long it is. */
export function ageAndLength({ insight, pages }: Book, t: UiStrings): string {
  const solo = insight?.independent_read_age;
  const listen = insight?.listen_age;
  return [
    solo ? t.soloAge(solo.min, solo.max) : listen ? t.listenAge(listen.min, listen.max) : null,
    pages ? t.planPage.school.totalPages(pages) : null,
  ]
    .filter((part) => part !== null)
    .join(' · ');
}
