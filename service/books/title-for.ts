import { isUnidentified } from '@/lib/book-title';
import { bookPageEn, bookPageZh } from '@/strings/book-page';

/** The title for tables and statements; a book without a name gets the app's words for that. */
export const titleFor = (lang: 'zh' | 'en', book: { title: string }): string =>
  isUnidentified(book) ? (lang === 'en' ? bookPageEn : bookPageZh).badgePending : book.title;
