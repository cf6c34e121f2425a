import { isUnidentified } from '@/lib/book-title';
import { bookPageEn, bookPageZh } from '@/strings/book-page';

/** For what a family reads outside the app, which puts other words in place of a missing title. */
export const titleFor = (lang: 'zh' | 'en', book: { title: string }): string =>
  isUnidentified(book) ? (lang === 'en' ? bookPageEn : bookPageZh).badgePending : book.title;
